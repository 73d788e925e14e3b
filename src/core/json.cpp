/*
 * Reads JSON into values that a Type describes, and writes such values as JSON, without code for
 * each class. The parser sends its events through Handler to a target: FillerTarget puts them
 * straight into the value, while TreeTarget builds a tree that Filler can walk later with the same
 * events. Filler keeps a stack of open containers; each value takes one slot from next(), and each
 * begin needs its end(). Writer recurses over the same descriptions and appends to a string.
 * JsonRules steer both directions and have to agree: dates written as ticks are refused by rules
 * that expect date texts.
 */
#include "core/json.h"

#include <fmt/format.h>

#include <boost/json/basic_parser_impl.hpp>
#include <boost/json/src.hpp>
#include <charconv>

#include "core/big_int.h"
#include "core/log_util.h"
#include "core/parse.h"
#include "core/text.h"

namespace TorqEngine {
namespace {

using Kind = Type::Kind;
// Writer puts 0 for ticks below this bound, and dateOfTicks makes the minimum date of them again.
constexpr std::int64_t ticksPerDay = 86400 * TimeSpan::ticksPerSecond;

// Succeeds only if the number takes up the whole trimmed text. On failure the number may still
// have changed: "12a" stores 12 and returns false.
template <class Number>
bool parseNumber(std::string_view text, Number& number) {
    text = trimmed(text);
    if (text.starts_with('+')) text.remove_prefix(1);
    const char* end = text.data() + text.size();
    const auto [after, error] = std::from_chars(text.data(), end, number);
    return error == std::errc() && after == end;
}

// Checks the digits itself before the assignment, so that only a plain decimal number gets there;
// a prefix such as "0x" is refused.
bool parseBigInteger(std::string_view text, BigInt& number) {
    text = trimmed(text);
    const bool negative = text.starts_with('-');
    if (negative || text.starts_with('+')) text.remove_prefix(1);
    if (text.empty() || text.find_first_not_of("0123456789") != std::string_view::npos) return false;
    // Keeps the last character even if all are zeros: "007" becomes "7" and "000" becomes "0".
    text.remove_prefix(std::min(text.find_first_not_of('0'), text.size() - 1));  // a leading 0 would mean octal
    number.assign(std::string(text));
    if (negative) number = -number;
    return true;
}

bool parseEnumeration(const Type& type, std::string_view text, std::int64_t& value) {
    text = trimmed(text);
    if (text.empty()) return false;
    // Numbers win over names, so an enumeration may be given as "3" as well as by its name.
    if (parseNumber(text, value)) return true;
    const auto named = type.enumeration ? type.enumeration->valueOf(text, true) : std::nullopt;
    if (named) value = *named;
    return named.has_value();
}

// What lies within the first day is the minimum date after its way through a time zone.
DateTime dateOfTicks(std::int64_t ticks) {
    // Negative ticks become the minimum too, and ticks beyond the calendar become the maximum.
    return ticks < ticksPerDay ? DateTime::minimum() : std::min(DateTime{ticks}, DateTime::maximum());
}

// Puts the parts of a JSON document, as they come, where they belong in a described value.
class Filler {
public:
    // The rules are held by reference and the target is filled in place, so both must outlive the
    // filler.
    Filler(const Type& type, void* target, const JsonRules& rules) : rules_(rules), root_{&type, target} {}

    struct Slot {
        const Type* type = nullptr;
        void* target = nullptr;  // none for what is skipped
    };

    // Where the next value goes.
    Slot next() {
        // A slot that walk() took to look at comes back here first. Asking the frame again would
        // append a second element or move on to the next member.
        if (ahead_.target) return std::exchange(ahead_, {});
        // Frames do not move while something is skipped, since nothing inside it has a place.
        if (skipped_) return {};
        if (frames_.empty()) return root_;
        Frame& frame = frames_.back();
        // The element is appended before its value is read, so even a skipped null leaves an
        // element in the list.
        if (frame.type->kind == Kind::List) {
            ++frame.index;
            return {&frame.type->element(), frame.type->append(frame.target)};
        }
        // The list stands for a record: its values go to the members in the order of their
        // description. Too few values leave the remaining members as they were.
        if (frame.positional) {
            if (frame.index >= frame.type->members.size()) fail("too many values");
            const auto& member = frame.type->members[frame.index++];
            return {&member.type(), member.at(frame.target)};
        }
        // Hands out what key() prepared and empties it, so that one key serves one value.
        return std::exchange(frame.slot, {});
    }

    // Replaces an optional slot by its content.
    Slot filled(Slot slot) {
        // A loop, because an optional may hold another optional. null() does without this step, as
        // it has to clear the optional itself and not its content.
        while (slot.target && slot.type->kind == Kind::Optional)
            slot = {&slot.type->element(), slot.type->fill(slot.target)};
        return slot;
    }

    void null() {
        // The slot is taken even if nulls are skipped; otherwise the following values of a
        // positional record would land one member too early.
        const Slot slot = next();
        if (!rules_.skipNulls) setNull(slot);
    }

    void boolean(bool value) {
        const Slot slot = filled(next());
        if (!slot.target) return;
        if (slot.type->kind == Kind::Bool)
            *static_cast<bool*>(slot.target) = value;
        else if (slot.type->kind == Kind::Text)
            *static_cast<std::string*>(slot.target) = toText(value);
        else
            mismatch(slot, value ? "true" : "false");
    }

    void integer(std::int64_t value) {
        const Slot slot = filled(next());
        if (!slot.target) return;
        switch (slot.type->kind) {
            case Kind::Enumeration:
                // Where marked enumerations are saved by name, a bare number is an error, unless
                // unknown names are skipped.
                if (rules_.enums == JsonRules::Enums::Marked && slot.type->savedByName && !rules_.skipUnknownNames)
                    mismatch(slot, toText(value));
                [[fallthrough]];
            case Kind::Integer:
                if (!slot.type->setInteger(slot.target, value)) fail(toText(value) + " does not fit");
                return;
            case Kind::BigInteger:
                if (rules_.quotedBigIntegers) mismatch(slot, toText(value));
                *static_cast<BigInt*>(slot.target) = value;
                return;
            case Kind::Date:
                // Numbers are dates only under the rule for ticks; text() refuses date texts under
                // that same rule.
                if (rules_.dates != JsonRules::Dates::Ticks) mismatch(slot, toText(value));
                *static_cast<DateTime*>(slot.target) = dateOfTicks(value);
                return;
            case Kind::Text:
                *static_cast<std::string*>(slot.target) = toText(value);
                return;
            case Kind::Float:
                setFloat(slot, static_cast<double>(value));
                return;
            default:
                mismatch(slot, toText(value));
        }
    }

    void natural(std::uint64_t value) {  // beyond the signed numbers
        const Slot slot = filled(next());
        if (!slot.target) return;
        // An unsigned 64-bit member takes the same bits through the signed interface:
        // 18446744073709551615 travels as -1. Writer casts them back.
        if (slot.type->kind == Kind::Integer && !slot.type->isSigned && slot.type->size == 8)
            slot.type->setInteger(slot.target, static_cast<std::int64_t>(value));
        else if (slot.type->kind == Kind::BigInteger && !rules_.quotedBigIntegers)
            *static_cast<BigInt*>(slot.target) = value;
        else if (slot.type->kind == Kind::Float)
            setFloat(slot, static_cast<double>(value));
        else
            fail(toText(value) + " does not fit");
    }

    void real(double value) {
        const Slot slot = filled(next());
        if (!slot.target) return;
        // An integer member refuses any number with a fraction or an exponent, even 3.0.
        if (slot.type->kind == Kind::Float)
            setFloat(slot, value);
        else if (slot.type->kind == Kind::Text)
            *static_cast<std::string*>(slot.target) = toText(value);
        else
            mismatch(slot, toText(value));
    }

    void text(std::string_view value) {
        const Slot slot = filled(next());
        if (!slot.target) return;
        // A type that brings its own reading of text, as Guid does, decides alone; its kind is not
        // looked at.
        if (slot.type->readText) {
            if (!slot.type->readText(slot.target, value)) mismatch(slot, value);
            return;
        }
        // Numbers, enumerations and truth values are also accepted in quotes, which map keys
        // depend on, as JSON has only texts for them.
        switch (slot.type->kind) {
            case Kind::Text:
                static_cast<std::string*>(slot.target)->assign(value);
                return;
            case Kind::BigInteger:
                // Blank text counts as zero here, whereas Integer and Float refuse it.
                if (trimmed(value).empty())
                    *static_cast<BigInt*>(slot.target) = 0;
                else if (!parseBigInteger(value, *static_cast<BigInt*>(slot.target)))
                    mismatch(slot, value);
                return;
            case Kind::Integer: {
                std::int64_t number = 0;
                if (!parseNumber(value, number) || !slot.type->setInteger(slot.target, number)) mismatch(slot, value);
                return;
            }
            case Kind::Enumeration: {
                std::int64_t number = 0;
                if (!parseEnumeration(*slot.type, value, number)) {
                    // An unknown name is tolerated only if the rules skip such names and the type
                    // is saved by name. It is then stored as -1, and a type that cannot take -1
                    // still fails below.
                    if (!rules_.skipUnknownNames || !slot.type->savedByName) mismatch(slot, value);
                    number = -1;
                }
                if (!slot.type->setInteger(slot.target, number)) mismatch(slot, value);
                return;
            }
            case Kind::Float: {
                double number = 0;
                if (!parseNumber(value, number)) mismatch(slot, value);
                // from_chars also understands "inf" and "nan"; setFloat turns both away.
                setFloat(slot, number);
                return;
            }
            case Kind::Span:
                if (const auto span = TimeSpan::parse(value)) {
                    *static_cast<TimeSpan*>(slot.target) = *span;
                    return;
                }
                break;
            case Kind::Date:
                if (rules_.dates == JsonRules::Dates::Ticks) break;
                if (const auto date = DateTime::parse(value)) {
                    *static_cast<DateTime*>(slot.target) = *date;
                    return;
                }
                break;
            case Kind::Bool:
                // Compared exactly, so "True" or a blank around the word is a mismatch.
                if (value == "true" || value == "false") {
                    *static_cast<bool*>(slot.target) = value == "true";
                    return;
                }
                break;
            default:
                break;
        }
        mismatch(slot, value);
    }

    void beginObject() {
        const Slot slot = filled(next());
        if (!slot.target) {
            // Counts depth instead of pushing a frame, so that the matching end() knows which of
            // the two to undo.
            ++skipped_;
        } else if (slot.type->kind == Kind::Record || slot.type->kind == Kind::Map) {
            // Only the elements of maps and lists are cleared. A record keeps the values of
            // members that the text does not name, which lets a text change part of an existing
            // value.
            if (slot.type->kind == Kind::Map && !rules_.keepElements) slot.type->clear(slot.target);
            frames_.push_back({slot.type, slot.target});
        } else {
            mismatch(slot, "an object");
        }
    }
    void beginList() {
        const Slot slot = filled(next());
        if (!slot.target) {
            ++skipped_;
        } else if (slot.type->kind == Kind::List) {
            if (!rules_.keepElements) slot.type->clear(slot.target);
            // The frame points into the container around it. That one gets no new element before
            // this frame is popped, because next() looks only at the last frame.
            frames_.push_back({slot.type, slot.target});
        } else if (slot.type->kind == Kind::Record && rules_.positional) {
            frames_.push_back({slot.type, slot.target});
            frames_.back().positional = true;
        } else {
            mismatch(slot, "a list");
        }
    }
    void end() {
        // Skipped containers lie innermost, so they have to close before a frame may go.
        if (skipped_)
            --skipped_;
        else
            frames_.pop_back();
    }

    void key(std::string_view name) {
        // Inside a skipped value the last frame belongs to the container around it; its key and
        // slot must stay untouched.
        if (skipped_) return;
        Frame& frame = frames_.back();
        // Kept only for the place that fail() reports.
        frame.key.assign(name);
        if (frame.type->kind == Kind::Map) {
            // The element is null for an enumeration name that is skipped, and its value is then
            // skipped as well.
            frame.slot = {&frame.type->element(), insert(frame, name)};
            return;
        }
        // Members usually come in the order of the class.
        const auto& members = frame.type->members;
        // Tries the member after the last one found before it searches. With members a, b and c,
        // the key b after a costs one comparison; if c comes instead, it is searched for and the
        // index moves to 3, past the end, so the next key is searched for too.
        const Type::Member* member = frame.index < members.size() && members[frame.index].name == name
                                         ? &members[frame.index]
                                         : frame.type->member(name, rules_.ignoreCase);
        if (member) {
            frame.index = static_cast<std::size_t>(member - members.data()) + 1;
            frame.slot = {&member->type(), member->at(frame.target)};
        } else if (rules_.unknownMembers == JsonRules::Unknown::Errors) {
            fail("there is no such member in " + frame.type->name());
        } else {
            // An empty slot makes next() return no target, which drops the coming value with all
            // that it contains.
            frame.slot = {};
        }
    }

    // Walks a parsed tree as if it were a text; the caller's own reading comes first.
    void walk(const boost::json::value& value) {
        // The caller's reading needs type and target, so the slot is taken before the kind of the
        // value is known. If the caller declines, ahead_ gives the slot back to the event that
        // follows.
        if (rules_.read) {
            const Slot slot = next();
            // Returning here passes over the whole subtree, so no depth needs to be counted for
            // it.
            if (!slot.target) return;
            // Without readsAll the caller is asked only about types that have no reading of their
            // own here.
            if ((rules_.readsAll || slot.type->kind == Kind::Other) && rules_.read(*slot.type, slot.target, value))
                return;
            ahead_ = slot;
        }
        switch (value.kind()) {
            case boost::json::kind::null:
                null();
                break;
            case boost::json::kind::bool_:
                boolean(value.get_bool());
                break;
            case boost::json::kind::int64:
                integer(value.get_int64());
                break;
            case boost::json::kind::uint64:
                natural(value.get_uint64());
                break;
            case boost::json::kind::double_:
                real(value.get_double());
                break;
            case boost::json::kind::string:
                text(std::string_view(value.get_string()));
                break;
            case boost::json::kind::array:
                beginList();
                for (const auto& element : value.get_array()) walk(element);
                end();
                break;
            case boost::json::kind::object:
                beginObject();
                for (const auto& [name, element] : value.get_object()) {
                    // Must come before the walk, since it prepares the slot for the element.
                    key(std::string_view(name));
                    walk(element);
                }
                end();
                break;
        }
    }

    [[noreturn]] void fail(const std::string& reason) const {
        // Strings the open frames together: a record at "items", a list whose index is already 3
        // and a record at "name" give "items[2].name". The index points past the current element,
        // hence the minus one.
        std::string place;
        for (const Frame& frame : frames_) {
            if (frame.type->kind == Kind::List || frame.positional)
                place += fmt::format("[{}]", frame.index ? frame.index - 1 : 0);
            else
                place += (place.empty() ? "" : ".") + frame.key;
        }
        throw JsonError((place.empty() ? "" : place + ": ") + reason);
    }

private:
    // One container that is still open. For a record read by names, index is merely the guess for
    // the next key; for lists and positional records it counts the values handed out.
    struct Frame {
        const Type* type;
        void* target;
        bool positional = false;
        std::size_t index = 0;  // of the next member or element
        std::string key{};
        Slot slot{};
    };

    [[noreturn]] void mismatch(const Slot& slot, std::string_view found) const {
        fail(fmt::format("{} cannot be read as {}", found, slot.type->name()));
    }

    void setNull(const Slot& slot) {
        if (!slot.target) return;
        const Type& type = *slot.type;
        // The type's own reading gets an empty text first, which a Guid takes as all zeros. If it
        // refuses, the kind decides.
        if (type.readText && type.readText(slot.target, {})) return;
        switch (type.kind) {
            case Kind::Optional:
            case Kind::List:
            case Kind::Map:
                type.clear(slot.target);
                return;
            case Kind::Text:
                static_cast<std::string*>(slot.target)->clear();
                return;
            case Kind::BigInteger:
                *static_cast<BigInt*>(slot.target) = 0;
                return;
            case Kind::Record:
                if (type.withNew && type.assign) {
                    // A null record turns into a newly made one, so nothing of its earlier content
                    // survives. Types that cannot be made or assigned fall through to the error,
                    // as do numbers, dates and truth values.
                    type.withNew([&](void* made) { type.assign(slot.target, made); });
                    return;
                }
                [[fallthrough]];
            default:
                mismatch(slot, "null");
        }
    }

    void setFloat(const Slot& slot, double value) const {
        const bool narrow = slot.type->size == sizeof(float);
        // Tested at the width of the member: 1e300 is fine for a double but infinite as a float,
        // and is refused there.
        if (!std::isfinite(narrow ? static_cast<float>(value) : value)) fail(toText(value) + " does not fit");
        if (narrow)
            *static_cast<float*>(slot.target) = static_cast<float>(value);
        else
            *static_cast<double*>(slot.target) = value;
    }

    // Adds an entry for the key and returns the place of its value, or null if the rules skip the
    // name.
    void* insert(const Frame& frame, std::string_view name) {
        const Type& key = frame.type->key();
        void* element = nullptr;
        std::int64_t number = 0;
        // Has to be tested before the key is made: text() would turn the unknown name into -1 or
        // fail.
        if (rules_.skipUnknownNames && key.kind == Kind::Enumeration && !parseEnumeration(key, name, number))
            return element;
        // The key lives only during this call, so it is read and inserted inside it.
        key.withNew([&](void* made) {
            // Keys are read by default rules apart from the dates, so the caller's leniency
            // towards unknown names does not reach them.
            JsonRules names;
            names.dates = rules_.dates;
            std::int64_t ticks = 0;
            // A JSON key is always a text, so ticks have to be recognised by their digits and sent
            // on as a number.
            if (key.kind == Kind::Date && parseNumber(name, ticks))
                Filler(key, made, names).integer(ticks);
            else
                Filler(key, made, names).text(name);
            element = frame.type->insert(frame.target, made);
        });
        return element;
    }

    const JsonRules& rules_;
    Slot root_;
    // Set only by walk() and taken by the very next call of next().
    Slot ahead_;
    std::vector<Frame> frames_;
    int skipped_ = 0;  // how deep inside a member that nobody wants
};

// What the parser calls: joins the parts of texts and passes everything on to a Target.
template <class Target>
struct Handler {
    // The parser requires these four limits; they are set so high that only the nesting depth is
    // bounded.
    static constexpr std::size_t max_object_size = SIZE_MAX;
    static constexpr std::size_t max_array_size = SIZE_MAX;
    static constexpr std::size_t max_key_size = SIZE_MAX;
    static constexpr std::size_t max_string_size = SIZE_MAX;
    using error_code = boost::json::error_code;
    using View = boost::json::string_view;

    Handler() = default;
    explicit Handler(Target target) : target(std::move(target)) {}

    Target target;
    std::string part;

    // True tells the parser to go on. Failures leave as exceptions instead, so no handler here
    // sets the error code.
    bool on_document_begin(error_code&) { return true; }
    bool on_document_end(error_code&) { return true; }
    bool on_object_begin(error_code&) { return target.beginObject(), true; }
    bool on_object_end(std::size_t count, error_code&) { return target.endObject(count), true; }
    bool on_array_begin(error_code&) { return target.beginList(), true; }
    bool on_array_end(std::size_t count, error_code&) { return target.endList(count), true; }
    // A text can arrive in several pieces, for instance around escapes. They gather in part until
    // on_string brings the last one.
    bool on_string_part(View text, std::size_t, error_code&) { return part += std::string_view(text), true; }
    // Cleared only after the target has used the text, because the view may point into part.
    bool on_string(View text, std::size_t, error_code&) { return target.text(whole(text)), part.clear(), true; }
    bool on_key_part(View text, std::size_t, error_code&) { return part += std::string_view(text), true; }
    bool on_key(View text, std::size_t, error_code&) { return target.key(whole(text)), part.clear(), true; }
    bool on_number_part(View, error_code&) { return true; }
    bool on_int64(std::int64_t value, View, error_code&) { return target.integer(value), true; }
    bool on_uint64(std::uint64_t value, View, error_code&) { return target.natural(value), true; }
    bool on_double(double value, View text, error_code&) {
        const std::string_view digits(text);
        // A whole number gets here only if it exceeds 64 bits, such as 18446744073709551616. A
        // double would silently lose digits, so it is an error even where the member is a float.
        if (digits.find_first_of(".eE") == std::string_view::npos)
            throw JsonError(std::string(digits) + " is beyond 64 bits");
        parseNumber(digits, value);  // the parser's own result may be off in the last place
        return target.real(value), true;
    }
    bool on_bool(bool value, error_code&) { return target.boolean(value), true; }
    bool on_null(error_code&) { return target.null(), true; }
    bool on_comment_part(View, error_code&) { return true; }
    bool on_comment(View, error_code&) { return true; }

private:
    // Avoids a copy if the text came in one piece. The view ends with the next change of part, so
    // targets must copy what they keep.
    std::string_view whole(View text) { return part.empty() ? std::string_view(text) : part += std::string_view(text); }
};

// Drops the element counts, which Filler does not need because it follows its own frames.
struct FillerTarget : Filler {
    using Filler::Filler;
    void endObject(std::size_t) { end(); }
    void endList(std::size_t) { end(); }
};

// Works from the inside out: values pile up on the stack until push_object or push_array gathers
// the last ones. {"a":1} becomes a key, a number and push_object(1), so the beginnings have
// nothing to do.
struct TreeTarget {
    boost::json::value_stack stack;

    void beginObject() {}
    void endObject(std::size_t count) { stack.push_object(count); }
    void beginList() {}
    void endList(std::size_t count) { stack.push_array(count); }
    void key(std::string_view name) { stack.push_key(name); }
    void text(std::string_view value) { stack.push_string(value); }
    void integer(std::int64_t value) { stack.push_int64(value); }
    void natural(std::uint64_t value) { stack.push_uint64(value); }
    void real(double value) { stack.push_double(value); }
    void boolean(bool value) { stack.push_bool(value); }
    void null() { stack.push_null(); }
};

template <class Target>
void parse(boost::json::basic_parser<Handler<Target>>& parser, std::string_view text) {
    boost::json::error_code error;
    // False says that no more text follows, so a value that breaks off is an error. The call may
    // stop behind the value, and the rest is checked below.
    const std::size_t read = parser.write_some(false, text.data(), text.size(), error);
    if (!error && trimmed(text.substr(read)).empty()) return;
    // Line breaks before the stopping point, plus one. Only syntax errors get a line; an error
    // thrown by a Filler passes through and names the member instead.
    const std::size_t line =
        1 + static_cast<std::size_t>(std::count(text.begin(), text.begin() + static_cast<std::ptrdiff_t>(read), '\n'));
    throw JsonError(fmt::format("line {}: {}", line, error ? error.message() : "there is more text after the value"));
}

boost::json::parse_options options() {
    boost::json::parse_options options;
    // Deeper nesting is a parse error, which also bounds how far walk() recurses on a parsed tree.
    options.max_depth = 200;
    return options;
}

// Appends as it goes, so an exception leaves the part written so far in the string.
class Writer {
public:
    Writer(const JsonRules& rules, std::string& out) : rules_(rules), out_(out) {}

    void write(const Type& type, const void* value) {
        // Asked under the same condition as the reading in walk(), so that both sides of a custom
        // form apply to the same types.
        if (rules_.write && (rules_.readsAll || type.kind == Kind::Other) && rules_.write(type, value, out_)) return;
        if (type.writeText) {
            const std::string text = type.writeText(value);
            // An empty text stands for null, and setNull() hands an empty text back to readText.
            text.empty() ? void(out_ += "null") : writeJsonText(text, out_);
            return;
        }
        switch (type.kind) {
            case Kind::Bool:
                out_ += *static_cast<const bool*>(value) ? "true" : "false";
                break;
            case Kind::Integer:
                // Only an unsigned 64-bit value can exceed the signed range; the cast turns -1
                // back into 18446744073709551615.
                if (type.isSigned || type.size < 8)
                    number(type.integer(value));
                else
                    number(static_cast<std::uint64_t>(type.integer(value)));
                break;
            case Kind::Float: {
                // A float must not be widened first: 0.1f would come out as 0.10000000149011612
                // instead of 0.1.
                type.size == sizeof(float) ? real(*static_cast<const float*>(value))
                                           : real(*static_cast<const double*>(value));
                break;
            }
            case Kind::Text:
                writeJsonText(*static_cast<const std::string*>(value), out_);
                break;
            case Kind::BigInteger: {
                const BigInt& whole = *static_cast<const BigInt*>(value);
                // Quoted at any size, which the reader accepts whatever quotedBigIntegers says.
                out_ += '"';
                // One limb without a sign fits 64 bits and spares the temporary string; negative
                // and longer numbers take the general way.
                if (whole.backend().size() == 1 && whole >= 0)  // most of them
                    number(static_cast<std::uint64_t>(whole));
                else
                    out_ += whole.str();
                out_ += '"';
                break;
            }
            case Kind::Date:
                if (rules_.dates == JsonRules::Dates::Ticks) {
                    const std::int64_t ticks = static_cast<const DateTime*>(value)->ticks;
                    number(ticks < ticksPerDay ? std::int64_t{0} : ticks);
                } else {
                    out_ += '"' + static_cast<const DateTime*>(value)->toString() + '"';
                }
                break;
            case Kind::Span:
                out_ += '"' + static_cast<const TimeSpan*>(value)->toString() + '"';
                break;
            case Kind::Enumeration:
                // A type saved by name is written by name under any rule; the others only if the
                // rules ask for names.
                if (type.enumeration && (rules_.enums == JsonRules::Enums::Names || type.savedByName))
                    out_ += '"' + type.enumeration->nameOf(type.integer(value)) + '"';
                else
                    number(type.integer(value));
                break;
            case Kind::Record: {
                out_ += '{';
                const std::size_t first = out_.size();
                for (const auto& member : type.members) {
                    const std::size_t start = out_.size();
                    // Nothing written since the brace means no comma. This compares positions
                    // rather than counting members, because members may be taken back below.
                    out_ += start == first ? "\"" : ",\"";
                    out_ += member.name;
                    out_ += "\":";
                    write(member.type(), member.at(const_cast<void*>(value)));  // members are only looked at here
                    // Takes back the whole member, comma included: with a null and b 1, the text
                    // shrinks to "{" and b then follows without a comma, giving {"b":1}. A text
                    // value cannot be mistaken for null here, as it ends with a quote. Nulls in
                    // lists and maps stay.
                    if (rules_.skipNulls && out_.ends_with(":null")) out_.resize(start);
                }
                out_ += '}';
                break;
            }
            case Kind::List: {
                out_ += '[';
                bool first = true;
                const Type& element = type.element();
                type.each(value, [&](const void*, const void* each) {
                    if (!std::exchange(first, false)) out_ += ',';
                    write(element, each);
                });
                out_ += ']';
                break;
            }
            case Kind::Map: {
                out_ += '{';
                bool first = true;
                type.each(value, [&](const void* key, const void* each) {
                    if (!std::exchange(first, false)) out_ += ',';
                    writeKey(type.key(), key);
                    out_ += ':';
                    write(type.element(), each);
                });
                out_ += '}';
                break;
            }
            case Kind::Optional: {
                bool absent = true;
                // The callback runs only if there is content, so absent stays true for an empty
                // optional.
                type.each(value, [&](const void*, const void* target) {
                    absent = false;
                    // Looks only at the records around this one. A record that is shared by two
                    // neighbours is written twice, whereas one that contains itself would recurse
                    // without end and is reported.
                    if (std::find(open_.begin(), open_.end(), target) != open_.end())
                        throw JsonError("a " + type.element().name() + " refers back to itself");
                    open_.push_back(target);
                    write(type.element(), target);
                    open_.pop_back();
                });
                if (absent) out_ += "null";
                break;
            }
            case Kind::Other:
                throw JsonError("a " + type.name() + " cannot be written");
        }
    }

private:
    template <class Number>
    void number(Number value) {
        // Ample room: the shortest form of a double takes at most 24 characters and a 64-bit
        // integer 20.
        char buffer[64];
        out_.append(buffer, std::to_chars(buffer, buffer + sizeof buffer, value).ptr);
    }

    // What JSON has no number for becomes the nearest one: it must not cost the whole file.
    template <class Number>
    void real(Number value) {
        if (std::isfinite(value)) return number(value);
        LogUtil::logError("JSON has no " + toText(value));
        // NaN becomes 0, and an infinity the largest finite value of the same width with its sign,
        // so that reading it back passes the test in setFloat().
        number(std::isnan(value) ? 0 : std::copysign(std::numeric_limits<Number>::max(), value));
    }

    void writeKey(const Type& type, const void* key) {
        // Keys use the name whatever the rules say about enumerations; Filler::insert reads names
        // and numbers alike.
        if (type.kind == Kind::Enumeration && type.enumeration) {
            writeJsonText(type.enumeration->nameOf(type.integer(key)), out_);
            return;
        }
        const std::size_t start = out_.size();
        write(type, key);
        // JSON allows only texts as keys, so a key written as 7 becomes "7", while one that
        // already has quotes stays as it is.
        if (out_[start] != '"') out_.insert(start, 1, '"') += '"';
    }

    const JsonRules& rules_;
    std::string& out_;
    std::vector<const void*> open_;  // shared records that are being written
};

}  // namespace

boost::json::value parseJson(std::string_view text) {
    boost::json::basic_parser<Handler<TreeTarget>> parser(options());
    auto& stack = parser.handler().target.stack;
    // The stack has to be reset before the first push. release() needs exactly one finished value,
    // which parse() ensures by throwing otherwise.
    stack.reset();
    parse(parser, text);
    return stack.release();
}

void readJson(const Type& type, void* target, const boost::json::value& from, const JsonRules& rules) {
    Filler(type, target, rules).walk(from);
}

void readJson(const Type& type, void* target, std::string_view text, const JsonRules& rules) {
    // The caller's reading works on tree values, so the text is parsed completely first, and a
    // syntax error then leaves the target untouched. The direct way below builds no tree, but an
    // error in the middle leaves the target partly filled.
    if (rules.read) return readJson(type, target, parseJson(text), rules);
    boost::json::basic_parser<Handler<FillerTarget>> parser(options(), FillerTarget(type, target, rules));
    parse(parser, text);
}

void writeJson(const Type& type, const void* value, const JsonRules& rules, std::string& out) {
    Writer(rules, out).write(type, value);
}

// Copies runs of ordinary characters at once and interrupts them only for quotes, backslashes and
// control characters.
void writeJsonText(std::string_view text, std::string& out) {
    out += '"';
    std::size_t plain = 0;  // where the part begins that goes out as it stands
    bool ascii = true;
    const auto flush = [&](std::size_t end) {
        const std::string_view piece = text.substr(plain, end - plain);
        // Only runs with bytes from 0x80 up go through validText. Runs are cut at ASCII
        // characters, so a cut never splits a multi-byte character.
        ascii ? out += piece : out += validText(piece);
        ascii = true;
    };
    for (std::size_t i = 0; i < text.size(); ++i) {
        const auto c = static_cast<unsigned char>(text[i]);
        if (c >= 0x80) ascii = false;
        if (c >= 0x20 && c != '"' && c != '\\') continue;
        flush(i);
        // The escaped character itself belongs to no run; the next one starts behind it.
        plain = i + 1;
        switch (c) {
            case '"':
                out += "\\\"";
                break;
            case '\\':
                out += "\\\\";
                break;
            case '\n':
                out += "\\n";
                break;
            case '\r':
                out += "\\r";
                break;
            case '\t':
                out += "\\t";
                break;
            default:
                out += fmt::format("\\u{:04x}", c);
        }
    }
    // The last run has no special character behind it to send it out.
    flush(text.size());
    out += '"';
}

}  // namespace TorqEngine
