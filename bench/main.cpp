// Runs every benchmark nine times, interleaved, and reports the medians: so the figures of one run can be compared with
// each other on a busy machine too. Later arguments win: framework_bench --benchmark_filter=Event

#include <benchmark/benchmark.h>

int main(int count, char** values) {
    char repetitions[] = "--benchmark_repetitions=9";
    char interleaved[] = "--benchmark_enable_random_interleaving=true";
    char medians[] = "--benchmark_report_aggregates_only=true";
    std::vector<char*> arguments{values[0], repetitions, interleaved, medians};
    arguments.insert(arguments.end(), values + 1, values + count);
    int size = static_cast<int>(arguments.size());
    benchmark::Initialize(&size, arguments.data());
    if (benchmark::ReportUnrecognizedArguments(size, arguments.data())) return 1;
    benchmark::RunSpecifiedBenchmarks();
}
