/*
 * Turns text from reading order into drawing order, with FriBidi joining and reordering the
 * letters. shape() cuts the text into tags, placeholders, line ends and letters, and gathers one
 * line in letters_, with the tags around each letter in tags_. endLine() then reorders that line
 * and appends it to out_. The two lists must stay equally long, since tags are found by a letter's
 * old position. Open tags carry over to the next line, while the line's own lists are emptied. A
 * Shaper serves one call of shape(), as out_ is never cleared.
 */
#include "rules/texts/arabic_text.h"

#include <fribidi.h>

#include <algorithm>
#include <new>
#include <vector>

namespace Kelmar::inline Localization {
namespace {

// Private use characters run up to 0xF8FF, which leaves room for 6400 marks in a line.
constexpr FriBidiChar firstMark = 0xE000;  // stands for a placeholder or picture while its line is put in order

constexpr FriBidiChar leftToRightMark = 0x200E;

bool isSign(FriBidiChar c) { return c == '+' || c == '-' || c == 0x2212; }
// Marks count as numbers, so the sign in "+{0}" is held in place like the one in "+2".
bool isNumber(FriBidiChar c) { return (c >= '0' && c <= '9') || (c >= firstMark && c < 0xF900); }
bool isDiacritic(FriBidiChar c) { return (c >= 0x064B && c <= 0x0652) || c == 0x0670; }

// "</color>" for "<color=#FF0000>"
std::string closing(std::string_view tag) {
    // In "<color=#FF0000>" the "=" is at 6, so the 5 letters of "color" are taken.
    return "</" + std::string(tag.substr(1, tag.find_first_of("= >") - 1)) + ">";
}

// Puts lines in order, each for itself. What lies between an opening and a closing tag may end up in several places, so
// every letter carries the tags around it, and they are written anew.
class Shaper {
public:
    Shaper(std::string_view text, bool keepDiacritics, bool hinduDigits)
        : text_(text), keepDiacritics_(keepDiacritics), hinduDigits_(hinduDigits) {}

    std::string shape() {
        for (std::size_t at = 0; at < text_.size();) {
            const char close = text_[at] == '{' ? '}' : text_[at] == '<' ? '>' : 0;
            const std::size_t end = close ? text_.find(close, at) : std::string_view::npos;
            if (end != std::string_view::npos) {
                addWhole(text_.substr(at, end + 1 - at), end + 1);
                at = end + 1;
            } else if (text_[at] == '\n') {
                endLine();
                out_ += text_[at++];
            } else {
                // Searching from at + 1 takes a "{" or "<" without an end as a plain letter and
                // keeps the loop moving.
                const std::size_t next = std::min(text_.find_first_of("{<\n", at + 1), text_.size());
                addLetters(text_.substr(at, next - at));
                at = next;
            }
        }
        endLine();
        return out_;
    }

private:
    using Tags = std::vector<std::string_view>;  // outermost first

    void addWhole(std::string_view part, std::size_t after) {
        if (!open_.empty() && part == closing(open_.back())) return open_.pop_back();
        // A tag with no closing tag further on, such as a sprite, falls through and becomes a
        // single mark.
        if (part[0] == '<' && text_.find(closing(part), after) != std::string_view::npos) return open_.push_back(part);
        add(firstMark + static_cast<FriBidiChar>(whole_.size()));
        whole_.push_back(part);
    }
    void addLetters(std::string_view part) {
        // UTF-8 needs at least one byte per letter, so the byte count is room enough.
        std::vector<FriBidiChar> letters(part.size() + 1);
        letters.resize(fribidi_charset_to_unicode(FRIBIDI_CHAR_SET_UTF8, part.data(),
                                                  static_cast<FriBidiStrIndex>(part.size()), letters.data()));
        for (const FriBidiChar letter : letters)
            if (keepDiacritics_ || !isDiacritic(letter)) add(letter);
    }
    void add(FriBidiChar letter) {
        if (isNumber(letter)) keepSign();
        letters_.push_back(letter);
        tags_.push_back(open_);
    }

    // The sign in front of a number stays on its left: "+2%".
    void keepSign() {
        const std::size_t count = letters_.size();
        // A sign counts only at the start of the line or after a space: the "-" in "5-3" is left
        // alone.
        if (count == 0 || !isSign(letters_.back()) || (count > 1 && letters_[count - 2] != ' ')) return;
        letters_.insert(letters_.end() - 1, leftToRightMark);
        // The mark takes the sign's tags, which keeps tags_ in step with letters_.
        tags_.push_back(tags_.back());
    }

    void endLine() {
        if (letters_.empty()) return;
        const bool arabic =
            std::any_of(letters_.begin(), letters_.end(), [](FriBidiChar c) { return c >= 0x0600 && c < 0x0780; });
        FriBidiParType direction = arabic ? FRIBIDI_PAR_RTL : FRIBIDI_PAR_LTR;
        const auto count = static_cast<FriBidiStrIndex>(letters_.size());
        std::vector<FriBidiChar> shown(letters_.size() + 1);
        std::vector<FriBidiStrIndex> from(letters_.size());
        if (!fribidi_log2vis(letters_.data(), count, &direction, shown.data(), nullptr, from.data(), nullptr))
            throw std::bad_alloc();  // the only way in which it fails
        // Takes the direction marks out again and shortens from alike, so from[i] still belongs to
        // shown[i].
        shown.resize(fribidi_remove_bidi_marks(shown.data(), count, nullptr, from.data(), nullptr));
        Tags now;
        for (std::size_t i = 0; i < shown.size(); ++i) {
            change(now, tags_[from[i]]);
            write(shown[i]);
        }
        // Closes what is still open, so a tag that spans two lines is written as a pair in each.
        change(now, {});
        letters_.clear();
        tags_.clear();
        whole_.clear();
    }
    void change(Tags& now, const Tags& to) {
        // Only the tags that differ are touched: going from color, b to color, i closes b and
        // opens i.
        const std::size_t same = std::mismatch(now.begin(), now.end(), to.begin(), to.end()).first - now.begin();
        for (; now.size() > same; now.pop_back()) out_ += closing(now.back());
        for (; now.size() < to.size(); now.push_back(to[now.size()])) out_ += to[now.size()];
    }
    void write(FriBidiChar letter) {
        if (letter >= firstMark && letter < firstMark + whole_.size()) {
            out_ += whole_[letter - firstMark];
            return;
        }
        // '7' becomes U+0667. Placeholders have already been written above, so the digit in "{0}"
        // stays as it is.
        if (hinduDigits_ && letter >= '0' && letter <= '9') letter += 0x0660 - '0';
        char bytes[8];
        out_.append(bytes, fribidi_unicode_to_charset(FRIBIDI_CHAR_SET_UTF8, &letter, 1, bytes));
    }

    std::string_view text_;
    bool keepDiacritics_, hinduDigits_;
    std::string out_;
    Tags open_;
    std::vector<FriBidiChar> letters_;  // of the present line
    std::vector<Tags> tags_;            // around each of them
    std::vector<std::string_view> whole_;
};

}  // namespace

std::string shapeArabic(std::string_view text, bool keepDiacritics, bool hinduDigits) {
    return Shaper(text, keepDiacritics, hinduDigits).shape();
}

}  // namespace Kelmar::inline Localization
