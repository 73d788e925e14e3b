#pragma once

#include <memory>
#include <string>
#include <string_view>

namespace TorqEngine {

// Bytes that never change, shared instead of copied: a whole file, or a piece that keeps its file alive.
class SharedBytes {
public:
    SharedBytes() = default;
    SharedBytes(std::string bytes) {
        auto whole = std::make_shared<const std::string>(std::move(bytes));
        view_ = *whole;
        owner_ = std::move(whole);
    }
    SharedBytes(const char* text) : SharedBytes(std::string(text)) {}
    SharedBytes(std::shared_ptr<const void> owner, std::string_view view) : owner_(std::move(owner)), view_(view) {}

    operator std::string_view() const { return view_; }
    std::string_view view() const { return view_; }
    std::string text() const { return std::string(view_); }
    std::size_t size() const { return view_.size(); }
    bool empty() const { return view_.empty(); }
    SharedBytes piece(std::size_t start, std::size_t size = std::string_view::npos) const {
        return {owner_, view_.substr(start, size)};
    }
    bool operator==(const SharedBytes& other) const { return view_ == other.view_; }

private:
    std::shared_ptr<const void> owner_;
    std::string_view view_;
};

}  // namespace TorqEngine
