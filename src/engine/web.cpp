#include "engine/web.h"

#include <curl/curl.h>

#include <algorithm>
#include <vector>

#include "core/text.h"
#include "engine/files.h"
#include "engine/log.h"
#include "engine/time.h"

namespace engine {
namespace {

constexpr std::size_t largestReply = 32 << 20;  // what goes on behind it is broken off

struct State {
    CURLM* multi = nullptr;
    std::vector<Ref<WebRequest>> open;  // that are on their way
    std::vector<std::pair<double, std::function<void()>>> later;
    std::map<std::string, Web::Handler> handlers;
    bool reachable = true;
    float delay = 0;
};

State& state() {
    static auto* made = new State;
    return *made;
}

std::string lowered(std::string_view text) {
    std::string lower(text);
    std::transform(lower.begin(), lower.end(), lower.begin(),
                   [](char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + 32) : c; });
    return lower;
}

bool onThisMachine(const std::string& url) {
    CURLU* parts = curl_url();
    char* found = nullptr;
    curl_url_set(parts, CURLUPART_URL, url.c_str(), 0);
    curl_url_get(parts, CURLUPART_HOST, &found, 0);
    const std::string host = found ? found : "";
    curl_free(found);
    curl_url_cleanup(parts);
    return host == "localhost" || host == "127.0.0.1" || host == "[::1]";
}

}  // namespace

struct WebRequest::Transfer {
    CURL* easy = nullptr;
    curl_slist* headers = nullptr;
    ~Transfer() {
        if (easy) curl_easy_cleanup(easy);
        curl_slist_free_all(headers);
    }
};

WebRequest::WebRequest(std::string url) : url_(std::move(url)) {}
WebRequest::~WebRequest() = default;

void WebRequest::header(const std::string& name, std::optional<std::string> value) {
    if (!value) throw ArgumentError("The header " + name + " has no value");
    if ((name + *value).find_first_of("\r\n") != std::string::npos) throw ArgumentError("A header is one line");
    headers_[name] = std::move(*value);
}

Ref<Operation> WebRequest::send() {
    sent_ = true;
    const Ref<Operation> operation = refTo(this);
    if (!Web::reachable()) {
        answerLater(0, []() -> std::optional<std::string> { throw Error("Cannot connect to destination host"); });
        return operation;
    }
    if (const Web::Handler* handler = Web::handlerOf(url_)) {
        const bool late = timeout > 0 && Web::delay() > timeout;
        answerLater(late ? timeout : Web::delay(), [this, late, answer = *handler] {
            if (late || !Web::reachable()) throw Error("The connection has broken off");
            return answer({method, url_, body});
        });
        return operation;
    }
    transfer_ = std::make_unique<Transfer>();
    CURL* easy = transfer_->easy = curl_easy_init();
    curl_easy_setopt(easy, CURLOPT_URL, url_.c_str());
    curl_easy_setopt(easy, CURLOPT_PROTOCOLS_STR, secret && !onThisMachine(url_) ? "https" : "http,https");
    curl_easy_setopt(easy, CURLOPT_CUSTOMREQUEST, method.c_str());
    if (method == "HEAD") curl_easy_setopt(easy, CURLOPT_NOBODY, 1L);
    if (!body.empty() || method == "POST" || method == "PUT") {
        curl_easy_setopt(easy, CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(body.size()));
        curl_easy_setopt(easy, CURLOPT_POSTFIELDS, body.view().data());
    }
    for (const auto& [name, value] : headers_)  // curl's way to send an empty value is a semicolon
        transfer_->headers =
            curl_slist_append(transfer_->headers, (value.empty() ? name + ";" : name + ": " + value).c_str());
    curl_easy_setopt(easy, CURLOPT_HTTPHEADER, transfer_->headers);
    curl_easy_setopt(easy, CURLOPT_FOLLOWLOCATION, 1L);
    curl_easy_setopt(easy, CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(easy, CURLOPT_MAXREDIRS, secret ? 0L : 10L);
    // A server that says nothing for half a minute has gone.
    curl_easy_setopt(easy, CURLOPT_CONNECTTIMEOUT, 30L);
    curl_easy_setopt(easy, CURLOPT_LOW_SPEED_LIMIT, 1L);
    curl_easy_setopt(easy, CURLOPT_LOW_SPEED_TIME, 30L);
    curl_easy_setopt(easy, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(easy, CURLOPT_TIMEOUT_MS, static_cast<long>(timeout * 1000));
    curl_easy_setopt(easy, CURLOPT_PRIVATE, this);
    curl_easy_setopt(easy, CURLOPT_WRITEDATA, this);
    curl_easy_setopt(
        easy, CURLOPT_WRITEFUNCTION, +[](char* data, std::size_t, std::size_t count, void* request) {
            std::string& bytes = static_cast<WebRequest*>(request)->bytes_;
            if (bytes.size() + count > largestReply) return std::size_t{0};
            bytes.append(data, count);
            return count;
        });
    curl_easy_setopt(easy, CURLOPT_NOPROGRESS, 0L);
    curl_easy_setopt(easy, CURLOPT_XFERINFODATA, this);
    curl_easy_setopt(
        easy, CURLOPT_XFERINFOFUNCTION, +[](void* data, curl_off_t size, curl_off_t received, curl_off_t, curl_off_t) {
            auto& request = *static_cast<WebRequest*>(data);
            if (size > 0) request.setProgress(static_cast<float>(received) / static_cast<float>(size));
            if (request.onProgress) request.onProgress(request.progress());
            return 0;
        });
    curl_easy_setopt(easy, CURLOPT_HEADERDATA, this);
    curl_easy_setopt(
        easy, CURLOPT_HEADERFUNCTION, +[](char* data, std::size_t, std::size_t count, void* request) {
            std::string_view line(data, count);
            while (!line.empty() && (line.back() == '\r' || line.back() == '\n')) line.remove_suffix(1);
            if (const std::size_t colon = line.find(':'); colon != std::string_view::npos) {
                std::string_view value = line.substr(colon + 1);
                value.remove_prefix(std::min(value.find_first_not_of(' '), value.size()));
                static_cast<WebRequest*>(request)->replyHeaders_[lowered(line.substr(0, colon))] = value;
            }
            return count;
        });
    Web::add(*this);
    return operation;
}

void WebRequest::answerLater(float seconds, std::function<std::optional<std::string>()> answer) {
    Web::later(seconds, [this, self = refTo(this), answer = std::move(answer)] {
        if (aborted_) return;
        try {
            if (const auto found = answer()) {
                bytes_ = *found;
                status_ = 200;
                return end(Outcome::Success, {});
            }
        } catch (const std::exception& error) {
            return end(Outcome::NetworkFailure, error.what());
        }
        status_ = 404;
        end(Outcome::HttpFailure, "HTTP/1.1 404");
    });
}

void WebRequest::abort() {
    if (!sent_ || done()) return;
    aborted_ = true;
    arrive([this] { end(Outcome::NetworkFailure, "Request aborted"); });
    if (transfer_) Web::remove(*this);
}

void WebRequest::end(Outcome outcome, std::string error) {
    if (done()) return;
    outcome_ = outcome;
    errorText_ = std::move(error);
    transfer_.reset();
    finish();
}

std::string WebRequest::text() const { return validText(bytes_); }

std::string WebRequest::replyHeader(std::string_view name) const {
    const auto at = replyHeaders_.find(lowered(name));
    return at == replyHeaders_.end() ? "" : at->second;
}

Ref<UrlLoader> UrlLoader::start(const std::string& address) {
    auto loader = std::make_shared<UrlLoader>();
    if (address.starts_with("http://") || address.starts_with("https://") || Web::handlerOf(address)) {
        const auto request = std::make_shared<WebRequest>(address);
        request->onProgress = [loader](float progress) { loader->setProgress(progress); };
        request->send()->whenDone([loader, request = request.get()] {
            loader->bytes_ = request->bytes();
            loader->errorText_ = request->errorText();
            loader->finish();
        });
        return loader;
    }
    loader->arrive([loader = loader.get(), address] {
        std::string path = address;
        if (path.starts_with("file:")) path = "/" + path.substr(std::min(path.find_first_not_of('/', 5), path.size()));
        try {
            loader->bytes_ = Files::map(path);
        } catch (const FileError& error) {
            loader->errorText_ = error.message();
        }
        loader->finish();
    });
    return loader;
}

bool Web::reachable() { return state().reachable; }
void Web::setReachable(bool reachable) { state().reachable = reachable; }
float Web::delay() { return state().delay; }
void Web::setDelay(float seconds) { state().delay = seconds; }
void Web::later(float seconds, std::function<void()> answer) {
    if (seconds <= 0) return Arrivals::add(std::move(answer));
    state().later.emplace_back(Time::unscaled() + seconds, std::move(answer));
}
void Web::serve(const std::string& scheme, Handler handler) { state().handlers[scheme] = std::move(handler); }

const Web::Handler* Web::handlerOf(std::string_view address) {
    for (const auto& [scheme, handler] : state().handlers)
        if (address.starts_with(scheme)) return &handler;
    return nullptr;
}

void Web::add(WebRequest& request) {
    if (!state().multi) {
        curl_global_init(CURL_GLOBAL_DEFAULT);
        state().multi = curl_multi_init();
    }
    state().open.push_back(refTo(&request));
    curl_multi_add_handle(state().multi, request.transfer_->easy);
}

void Web::remove(WebRequest& request) {
    const auto at = std::ranges::find(state().open, &request, &Ref<WebRequest>::get);
    if (at == state().open.end()) return;
    curl_multi_remove_handle(state().multi, request.transfer_->easy);
    state().open.erase(at);
}

bool Web::busy() { return !state().open.empty(); }

bool Web::wait(int milliseconds) {
    if (!busy()) return false;
    int running = 0;
    curl_multi_perform(state().multi, &running);
    if (running < static_cast<int>(state().open.size())) return true;
    curl_multi_poll(state().multi, nullptr, 0, milliseconds, nullptr);
    return false;
}

void Web::receive() {
    auto& later = state().later;
    const auto due = std::stable_partition(later.begin(), later.end(),
                                           [](const auto& each) { return each.first > Time::unscaled(); });
    for (auto each = due; each != later.end(); ++each) Arrivals::add(std::move(each->second));
    later.erase(due, later.end());
    if (!busy()) return;
    int running = 0, left = 0;
    curl_multi_perform(state().multi, &running);
    std::vector<std::pair<Ref<WebRequest>, CURLcode>> finished;
    while (const CURLMsg* message = curl_multi_info_read(state().multi, &left)) {
        if (message->msg != CURLMSG_DONE) continue;
        WebRequest* request = nullptr;
        curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &request);
        finished.emplace_back(refTo(request), message->data.result);
    }
    for (const auto& [request, result] : finished) {
        // One that an earlier one's listener has aborted.
        if (std::ranges::find(state().open, request) == state().open.end()) continue;
        long status = 0;
        curl_easy_getinfo(request->transfer_->easy, CURLINFO_RESPONSE_CODE, &status);
        request->status_ = static_cast<int>(status);
        remove(*request);
        using Outcome = WebRequest::Outcome;
        if (result != CURLE_OK)
            request->end(Outcome::NetworkFailure, curl_easy_strerror(result));
        else if (status >= 400)
            request->end(Outcome::HttpFailure, "HTTP/1.1 " + std::to_string(status));
        else
            request->end(Outcome::Success, {});
    }
}

void Web::reset() {
    for (const auto& request : std::vector(state().open)) {
        remove(*request);
        request->transfer_.reset();
    }
    state().handlers.clear();
    state().later.clear();
    state().reachable = true;
    state().delay = 0;
}

}  // namespace engine
