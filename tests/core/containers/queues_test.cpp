/*
 * Checks in which order Heap and the priority queues release their elements, above all equal ones,
 * and what they do when empty or full. Equal elements leave a Heap in a repeatable order that
 * isn't the order of arrival, while PriorityQueue keeps the order of arrival.
 */
#include <gmock/gmock.h>

#include "core/containers/priority_queue.h"
#include "core/heap.h"
#include "core/random.h"

namespace TorqEngine {
namespace {

using testing::ElementsAre;

struct Task {
    int due = 0;
    std::string name;
    // Just the due time counts, so tasks with the same one are equal and their names show which of
    // them left.
    int compareTo(const Task& other) const { return due - other.due; }
};

std::string popAll(Heap<Task>& heap) {
    std::string names;
    while (!heap.empty()) names += heap.pop().name;
    return names;
}

TEST(Heap, EqualElementsLeaveInAFixedOrder) {
    // These orders fit a heap that moves its last element to the root and doesn't swap equals:
    // after a leaves abc, c is on top, then b.
    const std::pair<std::string, std::string> cases[] = {{"abc", "acb"}, {"abcd", "adcb"}, {"abcde", "aedcb"}};
    for (const auto& [pushed, popped] : cases) {
        Heap<Task> heap;
        for (const char name : pushed) heap.push({0, std::string(1, name)});
        EXPECT_EQ(popAll(heap), popped);
    }
}

TEST(Heap, TheSmallestComesFirstWhateverHappens) {
    // The fixed seed makes a failing run repeatable.
    Random::seed(5);
    Random random("heap");
    Heap<int> heap;
    std::vector<int> model;
    EXPECT_THROW(heap.top(), InvalidOperationError);
    for (int i = 0; i < 3000; ++i) {
        // Pushes outnumber pops three to two, so the heap grows while both are exercised. An empty
        // model forces a push, which keeps pop off an empty heap.
        if (model.empty() || random.below(5) < 3) {
            // So few different values over 3000 steps bring many duplicates.
            model.push_back(static_cast<int>(random.below(50)));
            heap.push(model.back());
            ASSERT_EQ(heap.sorted().size(), model.size());
        } else {
            const auto least = std::min_element(model.begin(), model.end());
            ASSERT_EQ(heap.pop(), *least);
            // Removes a single one of several equal values, just as pop does.
            model.erase(least);
        }
    }
    std::sort(model.begin(), model.end());
    EXPECT_EQ(heap.sorted(), model);
}

std::string dequeueAll(PriorityQueue<int, std::string>& queue) {
    std::string values;
    while (queue.count() > 0) values += queue.dequeue();
    return values;
}

TEST(PriorityQueue, EqualPrioritiesKeepTheirOrder) {
    PriorityQueue<int, std::string> queue;
    for (const auto& [priority, value] : {std::pair(2, "a"), {1, "b"}, {2, "c"}}) queue.enqueue(priority, value);
    EXPECT_TRUE(queue.contains("c"));
    EXPECT_EQ(queue.peekPair(), (Pair<int, std::string>{1, "b"}));
    EXPECT_EQ(dequeueAll(queue), "bac");
    // An empty queue gives a default value where Heap throws.
    EXPECT_EQ(queue.dequeue(), "");
    EXPECT_FALSE(queue.peekPair());

    for (const auto& [priority, value] : {std::pair(2, "a"), {1, "b"}, {2, "c"}}) queue.enqueue(priority, value);
    queue.removeAllValueOfKey(2);
    EXPECT_EQ(queue.count(), 1);
    EXPECT_EQ(queue.peek(), "b");
}

TEST(PriorityQueue, AFullQueueDropsItsSmallestPriority) {
    FixedSizePriorityQueue<int, std::string> queue(2);
    for (const auto& [priority, value] : {std::pair(5, "a"), {7, "b"}, {1, "c"}}) queue.enqueue(priority, value);
    // Room is made before the new value enters: of 5 and 7 the 5 is dropped, then 1 goes in
    // although it is smaller than both.
    EXPECT_EQ(dequeueAll(queue), "cb");
    EXPECT_THROW((FixedSizePriorityQueue<int, int>(0)), ArgumentError);
}

}  // namespace
}  // namespace TorqEngine
