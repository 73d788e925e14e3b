#include <atomic>
#include <filesystem>
#include <fstream>

#include "core/json.h"
#include "engine/bundle_cache.h"
#include "engine/files.h"
#include "engine/graphic.h"
#include "engine/preferences.h"
#include "engine/template_reader.h"
#include "engine/web.h"
#include "tests/engine/running_engine.h"
#include "tests/engine/web_server.h"

using namespace engine;

class Content : public RunningEngine {};

TEST_F(Content, AWrongTemplateNamesTheFaultAndShowsTheRest) {
    const std::pair<const char*, const char*> cases[] = {
        {R"({"Dragon": {}, "Image": {}})", "there is no component Dragon"},
        {R"({"Image": {"sprit": "basic/egg"}})", "Image.sprit: there is no such field"},
        {R"({"Image": {"fill": "half"}})", "Image.fill"},
        {R"({"Image": {}, "rect": {"anchor": "middle"}})", "there is no anchor \"middle\""},
        {R"({"Image": {}, "colour": 1})", "colour"},
    };
    for (const auto& [json, fault] : cases) {
        const auto made = TemplateReader("shop.template").read(parseJson(json), "shop");
        EXPECT_TRUE(made->get<Image>()) << json;
        EXPECT_TRUE(Log::contains(fault)) << fault;
        EXPECT_TRUE(Log::contains("shop.template: shop"));
    }
}

TEST_F(Content, MissingAssetsAreNoneAndBrokenPicturesShowAPlaceholder) {
    EXPECT_FALSE(Resources::load<SceneObject>("Nothing/there"));
    EXPECT_FALSE(Resources::load<Texture>("Common/button"));  // a template
    EXPECT_TRUE(Resources::load<SceneObject>("Common/button"));
    Texture texture(2, 2);
    EXPECT_FALSE(texture.load("no picture"));
    EXPECT_GT(texture.size().x, 0);
}

TEST_F(Content, PathsThatLeaveTheirFolderAreRefused) {
    const std::pair<const char*, bool> cases[] = {
        {"a/b.txt", true}, {"a/../b", false}, {"../b", false}, {"a/../../b", false}, {"/etc/passwd", false}};
    for (const auto& [name, fine] : cases) {
        if (fine)
            EXPECT_NO_THROW(Paths::inside("/games", name)) << name;
        else
            EXPECT_ANY_THROW(Paths::inside("/games", name)) << name;
    }
}

TEST_F(Content, AFailedWriteLeavesTheOldFile) {
    const std::string folder = Paths::data() + "/files";
    Files::makeFolder(folder);
    Files::writeSafely(folder + "/save", "one");
    std::filesystem::create_directory(folder + "/full");
    EXPECT_THROW(Files::writeSafely(folder + "/full", "two"), FileError);  // a folder is in the way
    EXPECT_EQ(Files::read(folder + "/save"), "one");
    EXPECT_EQ(Files::list(folder), (std::vector<std::string>{"full", "save"}));
}

TEST(Preferences, SurviveARestartAndABrokenFile) {
    const std::string folder = std::filesystem::temp_directory_path() / "hoardkeep-preferences-test";
    std::filesystem::remove_all(folder);
    Options options;
    options.headless = true;
    options.data = folder;
    Engine::start(options);
    Preferences::set("volume", "0.5");
    Engine::step();  // no other goodbye
    Engine::start(options);
    EXPECT_EQ(Preferences::get("volume"), "0.5");
    Engine::reset();
    std::string file;
    for (const auto& name : Files::list(folder))
        if (name.ends_with(".json")) file = folder + "/" + name;
    std::ofstream(file) << "{\"volume\": ";
    Engine::start(options);
    EXPECT_EQ(Preferences::get("volume", "1"), "1");
    Preferences::set("volume", "0.7");
    Engine::step();
    Engine::reset();
    EXPECT_GE(Files::list(folder).size(), 2u);  // the broken one was kept
    std::filesystem::remove_all(folder);
}

class Requests : public RunningEngine, protected WebServer {
protected:
    Requests() {
        server.Get("/egg", [](const httplib::Request&, httplib::Response& reply) {
            reply.set_header("X-Egg", "gold");
            reply.set_content("an egg", "text/plain");
        });
        server.Post("/echo", [](const httplib::Request& request, httplib::Response& reply) {
            reply.set_content(request.get_header_value("X-Name") + ":" + request.body, "text/plain");
        });
        server.Get("/moved", [](const httplib::Request&, httplib::Response& reply) { reply.set_redirect("/egg"); });
        server.Get("/slow", [](const httplib::Request&, httplib::Response&) {
            std::this_thread::sleep_for(std::chrono::milliseconds(400));
        });
        server.Get("/halves", [this](const httplib::Request&, httplib::Response& reply) {
            reply.set_content_provider(8, "text/plain", [this](std::size_t at, std::size_t, httplib::DataSink& sink) {
                while (at > 0 && !halfSeen) std::this_thread::yield();
                return sink.write("half", 4);
            });
        });
        start();
    }
    std::atomic<bool> halfSeen = false;
    Ref<WebRequest> request(const std::string& path) { return std::make_shared<WebRequest>(address + path); }
    static void finish(const Ref<WebRequest>& request) {
        EXPECT_TRUE(Engine::runUntil([&] { return request->done(); }, 100));
    }
};

TEST_F(Requests, TellHowTheyEnded) {
    const auto egg = request("/egg");
    egg->send();
    EXPECT_FALSE(egg->done());
    finish(egg);
    EXPECT_EQ(egg->outcome(), WebRequest::Outcome::Success);
    EXPECT_EQ(egg->text(), "an egg");
    EXPECT_EQ(egg->replyHeader("x-egg"), "gold");

    const auto echo = request("/echo");
    echo->method = "POST";
    echo->body = "hello";
    echo->header("X-Name", "Ada");
    EXPECT_ANY_THROW(echo->header("X-Other", std::nullopt));
    echo->send();
    finish(echo);
    EXPECT_EQ(echo->text(), "Ada:hello");

    const auto missing = request("/nothing");
    missing->send();
    finish(missing);
    EXPECT_EQ(missing->outcome(), WebRequest::Outcome::HttpFailure);
    EXPECT_EQ(missing->status(), 404);

    const auto slow = request("/slow");
    slow->timeout = 0.05f;
    slow->send();
    finish(slow);
    EXPECT_EQ(slow->outcome(), WebRequest::Outcome::NetworkFailure);

    const auto aborted = request("/slow");
    aborted->send();
    aborted->abort();
    finish(aborted);
    EXPECT_EQ(aborted->errorText(), "Request aborted");

    Web::setReachable(false);
    const auto unsent = request("/egg");
    unsent->send();
    finish(unsent);
    EXPECT_EQ(unsent->outcome(), WebRequest::Outcome::NetworkFailure);
}

TEST_F(Requests, ASecretGoesToItsAddressAloneAndNeverInTheClear) {
    // The second address leads to this machine too, but doesn't say so.
    const std::string open = "http://0.0.0.0" + address.substr(address.rfind(':'));
    for (const bool secret : {false, true}) {
        for (const std::string& url : {address + "/moved", open + "/egg", address + "/egg"}) {
            const auto asked = std::make_shared<WebRequest>(url);
            asked->secret = secret;
            asked->send();
            finish(asked);
            const bool arrives = !secret || url == address + "/egg";
            EXPECT_EQ(asked->text(), arrives ? "an egg" : "") << url;
            EXPECT_EQ(asked->outcome(), arrives ? WebRequest::Outcome::Success : WebRequest::Outcome::NetworkFailure);
        }
    }
}

TEST_F(Requests, ALoaderTellsHowFarItIs) {
    const auto loader = UrlLoader::start(address + "/halves");
    EXPECT_TRUE(Engine::runUntil([&] { return loader->progress() == 0.5f; }, 100));
    EXPECT_FALSE(Arrivals::waiting());  // or the game would run as fast as it can for so long
    halfSeen = true;
    EXPECT_TRUE(Engine::runUntil([&] { return loader->done(); }, 100));
    EXPECT_EQ(loader->bytes(), "halfhalf");
}

TEST_F(Content, AVersionOfABundleIsFetchedOnce) {
    const std::string old = Files::read(Paths::streaming() + "/AssetBundles/Android"), recent = "BUNDLE 2\n{}";
    const Hash128 first = Hash128::of(old), second = Hash128::of(recent);
    std::string served = old;
    int asked = 0;
    Web::serve("store:", [&](const Web::Asked& asks) -> std::optional<std::string> {
        ++asked;
        if (asks.address.ends_with("gone")) return std::nullopt;
        return asks.address.ends_with("torn") ? served.substr(0, 10) : served;
    });
    const auto fetch = [](const std::string& url, const Hash128& hash) {
        const auto load = BundleCache::fetch(url, hash);
        EXPECT_FALSE(load->done());
        steps(4);
        EXPECT_TRUE(load->done());
        return load;
    };
    for (int i = 0; i < 2; ++i) EXPECT_TRUE(fetch("store:/eggs/main", first)->result());
    served = recent;
    EXPECT_TRUE(fetch("store:/eggs/main", second)->result());
    EXPECT_EQ(asked, 2);
    const std::vector both{first, second}, kept = BundleCache::versions("main");
    EXPECT_TRUE(std::is_permutation(kept.begin(), kept.end(), both.begin(), both.end()));
    BundleCache::keepOnly("main", second);
    EXPECT_EQ(BundleCache::versions("main"), std::vector{second});

    Files::writeSafely(Paths::data() + "/bundles/main/" + second.toString(), "worn out");
    EXPECT_TRUE(fetch("store:/eggs/main", second)->result());
    EXPECT_EQ(asked, 3);
    EXPECT_TRUE(fetch("store:/eggs/main", {})->result());
    EXPECT_EQ(asked, 4);

    EXPECT_TRUE(fetch("store:/eggs/gone", first)->error());
    EXPECT_TRUE(fetch("store:/eggs/torn", second)->error());  // changed on its way
    EXPECT_TRUE(BundleCache::versions("torn").empty());
    EXPECT_ANY_THROW(BundleCache::fetch("store:/eggs/..", first));
}

TEST_F(Content, WhatIsOnItsWayArrivesThoughItsBundleIsUnloaded) {
    const auto bundle = Bundle::read(Files::read(Paths::streaming() + "/AssetBundles/Android"));
    const auto load = bundle->loadAsync<BundleManifest>("assetbundlemanifest");
    bundle->unload();
    steps(2);
    EXPECT_TRUE(load->result());
    EXPECT_FALSE(bundle->load<BundleManifest>("assetbundlemanifest2"));
}

TEST_F(Content, WhatTheDiskHasNoRoomForIsWrittenLater) {
    const std::string folder = Paths::data() + "/later", file = folder + "/eggs";
    Files::writeEventually(file, "3", false);  // there is no such folder yet
    Files::writeEventually(file, "4", false);
    EXPECT_FALSE(Files::exists(file));
    Files::makeFolder(folder);
    steps(600);
    EXPECT_EQ(Files::read(file), "4");
}

TEST_F(Content, AddressesMayBeFilesOrPrivate) {
    const std::string file = Paths::data() + "/note.txt";
    Files::writeSafely(file, "a note");
    Web::serve("local:", [](const Web::Asked& asked) {
        return asked.address == "local:egg"
                   ? std::optional(asked.body.empty() ? "an egg" : asked.method + asked.body.text())
                   : std::nullopt;
    });
    const std::pair<std::string, const char*> cases[] = {
        {file, "a note"}, {"file://" + file, "a note"}, {"file:" + file, "a note"}, {"local:egg", "an egg"}};
    for (const auto& [address, bytes] : cases) {
        const auto loader = UrlLoader::start(address);
        EXPECT_FALSE(loader->done());
        steps(2);
        EXPECT_EQ(loader->bytes(), bytes) << address;
        EXPECT_EQ(loader->errorText(), "");
    }
    const auto put = std::make_shared<WebRequest>("local:egg"), lost = std::make_shared<WebRequest>("local:nest");
    put->method = "PUT";
    put->body = " a shell";
    put->send();
    lost->send();
    steps(2);
    EXPECT_EQ(put->text(), "PUT a shell");
    EXPECT_EQ(lost->outcome(), WebRequest::Outcome::HttpFailure);
    const auto aborted = std::make_shared<WebRequest>("local:egg");
    aborted->send();
    aborted->abort();
    const auto missing = UrlLoader::start("file:///nothing/there");
    steps(2);
    EXPECT_EQ(aborted->errorText(), "Request aborted");
    EXPECT_NE(missing->errorText(), "");
    Web::setReachable(false);
    const auto unsent = UrlLoader::start("local:egg");
    steps(2);
    EXPECT_NE(unsent->errorText(), "");
}
