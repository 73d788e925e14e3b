#pragma once

#include <thread>

#include "httplib.h"

// A server on this machine for as long as it lives. Say what it answers first, then `start` it.
struct WebServer {
    ~WebServer() {
        server.stop();
        if (thread.joinable()) thread.join();
    }
    void start() {
        server.set_keep_alive_max_count(1);  // or it would wait for us at its end
        address = "http://127.0.0.1:" + std::to_string(server.bind_to_any_port("127.0.0.1"));
        thread = std::thread([this] { server.listen_after_bind(); });
        while (!server.is_running()) std::this_thread::yield();
    }

    httplib::Server server;
    std::string address;
    std::thread thread;
};
