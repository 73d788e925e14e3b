#pragma once

#include "core/process_wide.h"
#include "core/service.h"
#include "futures/future.h"

namespace Kelmar {

using namespace TorqEngine;

// The store's own window in which players rate the game: asked for first, and shown with what that gives. This one
// stands in for it and takes every rating.
class IStoreReview : public Object {
public:
    virtual Ref<Future<std::string>> requestReviewFlow();
    virtual Ref<Future<bool>> launchReviewFlow(const std::string& reviewInfo);
};

// The game's page in the store, and the rating without leaving the game.
class TorqStoreManager final : public Object {
public:
    static constexpr char STORE_ADDRESS[] = "links.store";  // the setting

    static const Ref<TorqStoreManager>& instance() { return singleton<TorqStoreManager>(); }

    void init(std::string appID) { appID_ = std::move(appID); }
    void openStoreURL() const;        // on the web
    void openStoreReviewURL() const;  // in the store's application, where there is one
    // Fails when the store refuses, and then for the rest of the run: the page is left.
    Ref<Future<bool>> openInAppReview();

private:
    Ref<Future<bool>> launchReview(const std::string& reviewInfo);

    std::string appID_;
    Ref<Future<std::string>> requestReview_;
    Ref<Future<bool>> launchReview_;
};

}  // namespace Kelmar
