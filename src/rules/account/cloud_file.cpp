#include "rules/account/cloud_file.h"

#include "engine/log.h"
#include "engine/web.h"

namespace Kelmar::inline Hoardkeep {
namespace {

using engine::Log;
using engine::WebRequest;

// The device may have slept on the way, and somebody has played on elsewhere.
bool isLate(TimeSpan begun) { return WallClock::passed() - begun > TimeSpan::fromMinutes(5); }

// The address is as good as a password, so it is not logged.
Ref<Future<std::string>> transfer(const std::string& method, const std::string& address, const SharedBytes& body) {
    const auto request = std::make_shared<WebRequest>(address);
    request->method = method;
    request->body = body;
    request->timeout = 30;
    const Promise<std::string> reply;
    request->send()->whenDone([reply, request = request.get()] {
        switch (request->outcome()) {
            case WebRequest::Outcome::Success:
                return reply.resolve(request->bytes());
            case WebRequest::Outcome::HttpFailure:
                Log::exception(Error(request->errorText() + " " + request->text()));
                if (request->method == "GET" && (request->status() == 403 || request->status() == 404))
                    return reply.reject(TorqPlayFabException(PlayFabErrorCode::FileNotFound));
                return reply.reject(LocalizedException::httpError());
            default:
                Log::error(request->errorText());
                return reply.reject(LocalizedException::networkError());
        }
    });
    return reply.future();
}

template <class T>
Ref<Future<T>> recover(const Ref<Future<T>>& future, PlayFabErrorCode code, std::function<Ref<Future<T>>()> way) {
    const Promise<T> outcome;
    future->onComplete([outcome, code, way](const Validation<T>& result) {
        const auto* error = result.exception().template as<TorqPlayFabException>();
        if (!error || !error->is(code)) return outcome.completeWith(result);
        outcome.completeWithFuture(way());
    });
    return outcome.future();
}

}  // namespace

Ref<Future<std::string>> CloudFile::download() const {
    const auto fetch = [self = *this] {
        return TorqPlayFab::getDownloadDataURL(self.client_, self.fileKey_)
            ->flatmap([](const std::string& address) {
                if (address.empty()) return Future<>::success(std::string());
                Log::info("webRequest GET");
                return transfer("GET", address, "");
            })
            ->flatmap([begun = WallClock::passed()](const std::string& text) {
                return isLate(begun) ? Validation<std::string>(LocalizedException::networkError()) : text;
            });
    };
    // Another device may have replaced it since the address was given out.
    const auto again = recover<std::string>(fetch(), PlayFabErrorCode::FileNotFound, fetch);
    return recover<std::string>(again, PlayFabErrorCode::FileNotFound,
                                [] { return Future<>::success(std::string("lost")); });
}

Ref<Future<bool>> CloudFile::upload(const SharedBytes& content) const {
    return startUpload()->flatmap([self = *this, content, begun = WallClock::passed()](const std::string& address) {
        Log::info("webRequest PUT: " + std::to_string(content.size()) + " bytes");
        const Promise<bool> written;
        transfer("PUT", address, content)->onComplete([self, written, begun](const Validation<std::string>& reply) {
            if (!reply.hasException() && !isLate(begun))
                return written.completeWithFuture(TorqPlayFab::completeUploadData(self.client_, self.fileKey_));
            Log::warning("Aborting Data Upload");
            const Exception error = reply.hasException() ? reply.exception() : LocalizedException::networkError();
            self.abortUpload()->onComplete([written, error](const Validation<bool>& aborted) {
                written.reject(aborted.hasException() ? aborted.exception() : error);
            });
        });
        return written.future();
    });
}

Ref<Future<std::string>> CloudFile::startUpload(int attempts) const {
    if (attempts == 1) return TorqPlayFab::getUploadDataURL(client_, fileKey_);
    return recover<std::string>(
        TorqPlayFab::getUploadDataURL(client_, fileKey_), PlayFabErrorCode::EntityFileOperationPending,
        [self = *this, attempts] {
            Log::warning("Aborting Data Upload");
            return self.abortUpload()->flatmap([self, attempts](bool) { return self.startUpload(attempts - 1); });
        });
}

// False when there was none any more.
Ref<Future<bool>> CloudFile::abortUpload() const {
    return recover<bool>(TorqPlayFab::abortFileUpload(client_, fileKey_),
                         PlayFabErrorCode::NoEntityFileOperationPending, [] { return Future<>::success(false); });
}

}  // namespace Kelmar::inline Hoardkeep
