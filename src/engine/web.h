#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "core/shared_bytes.h"
#include "engine/operation.h"

namespace engine {

// One request to a server. Certificates are always checked.
class WebRequest final : public Operation {
public:
    enum class Outcome { Pending, Success, NetworkFailure, HttpFailure };

    explicit WebRequest(std::string url);
    ~WebRequest() override;

    std::string method = "GET";
    SharedBytes body;
    float timeout = 0;    // seconds; 0 for none
    bool secret = false;  // goes to its address alone, without redirects, and by https unless that is on this machine
    void header(const std::string& name, std::optional<std::string> value);  // an absent value is an error
    std::function<void(float)> onProgress;

    Ref<Operation> send();
    void abort();

    Outcome outcome() const { return outcome_; }
    int status() const { return status_; }
    const std::string& errorText() const { return errorText_; }
    const std::string& bytes() const { return bytes_; }
    std::string text() const;
    std::string replyHeader(std::string_view name) const;  // ignoring case; empty when it isn't there
    std::size_t received() const { return bytes_.size(); }

private:
    friend class Web;
    struct Transfer;
    void end(Outcome outcome, std::string error);
    void answerLater(float seconds, std::function<std::optional<std::string>()> answer);

    std::string url_;
    std::map<std::string, std::string> headers_, replyHeaders_;
    std::string bytes_, errorText_;
    int status_ = 0;
    Outcome outcome_ = Outcome::Pending;
    std::unique_ptr<Transfer> transfer_;
    bool sent_ = false, aborted_ = false;
};

// Reads an address: http(s), "file:" with any number of slashes, a plain absolute path, or a private scheme.
class UrlLoader final : public Operation {
public:
    static Ref<UrlLoader> start(const std::string& address);
    const SharedBytes& bytes() const { return bytes_; }
    const std::string& errorText() const { return errorText_; }  // empty on success

private:
    std::string errorText_;
    SharedBytes bytes_;
};

// The way to all servers, and to what plays one on this machine.
class Web {
public:
    // Switched off, every request fails without being sent.
    static bool reachable();
    static void setReachable(bool reachable);
    // Seconds that whatever plays a service on this machine lets others wait, private schemes included.
    static float delay();
    static void setDelay(float seconds);
    // Calls back in a later frame, not before so many seconds have passed.
    static void later(float seconds, std::function<void()> answer);
    // Answers the addresses of a private scheme such as "local:", a frame later. None for what isn't there.
    struct Asked {
        std::string method, address;
        SharedBytes body;
    };
    using Handler = std::function<std::optional<std::string>(const Asked& asked)>;
    static void serve(const std::string& scheme, Handler handler);

private:
    friend class Engine;
    friend class WebRequest;
    friend class UrlLoader;
    static void add(WebRequest& request);
    static void remove(WebRequest& request);
    static const Handler* handlerOf(std::string_view address);
    static bool busy();
    // Lets the network work, and tells whether a reply is complete. Requests hear of it in `receive`.
    static bool wait(int milliseconds);
    static void receive();
};

}  // namespace engine
