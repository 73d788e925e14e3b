#include "engine/template_reader.h"

#include <boost/json/object.hpp>

#include "core/json.h"
#include "engine/components.h"
#include "engine/log.h"
#include "engine/rect.h"
#include "engine/scene.h"

namespace engine {
namespace {

const JsonRules fieldRules{.positional = true};

template <class T>
T readAs(const boost::json::value& from) {
    T value{};
    readJson(value, from, fieldRules);
    return value;
}

// "top left", "fill", "fill bottom": where a rectangle hangs on its parent's.
struct Anchor {
    Vector2 min{0.5f, 0.5f}, max{0.5f, 0.5f};
};

Anchor anchorOf(const boost::json::value& from) {
    Anchor anchor;
    if (from.is_array()) {
        const auto numbers = readAs<std::vector<float>>(from);
        if (numbers.size() != 4) throw FormatError("an anchor has four numbers");
        return {{numbers[0], numbers[1]}, {numbers[2], numbers[3]}};
    }
    const std::string text = readAs<std::string>(from);
    const auto has = [&](std::string_view word) {
        return (" " + text + " ").find(" " + std::string(word) + " ") != std::string::npos;
    };
    const bool fill = has("fill"), left = has("left"), right = has("right"), top = has("top"), bottom = has("bottom");
    if (!fill && !left && !right && !top && !bottom && !has("centre"))
        throw FormatError("there is no anchor \"" + text + "\"");
    const auto side = [&](bool low, bool high, bool across, float& min, float& max) {
        if (low || high)
            min = max = high ? 1.0f : 0.0f;
        else if (fill && across)
            min = 0, max = 1;
    };
    // "fill bottom" fills the width only, "fill left" the height only.
    side(left, right, true, anchor.min.x, anchor.max.x);
    side(bottom, top, true, anchor.min.y, anchor.max.y);
    return anchor;
}

void readRect(Rect& rect, const boost::json::value& from) {
    Anchor anchor;
    Vector2 pivot{-1, -1}, at, size{100, 100};
    float inset[4] = {};  // left, bottom, right, top
    for (const auto& [key, value] : from.as_object()) {
        if (key == "anchor") {
            anchor = anchorOf(value);
        } else if (key == "pivot") {
            pivot = readAs<Vector2>(value);
        } else if (key == "at") {
            at = readAs<Vector2>(value);
        } else if (key == "size") {
            size = readAs<Vector2>(value);
        } else if (key == "inset") {
            if (value.is_array()) {
                const auto margins = readAs<std::vector<float>>(value);
                if (margins.size() != 4) throw FormatError("an inset is one number or four");
                std::copy(margins.begin(), margins.end(), inset);
            } else {
                std::fill(inset, inset + 4, readAs<float>(value));
            }
        } else {
            throw FormatError("a rect has no \"" + std::string(key) + "\"");
        }
    }
    const bool wide = anchor.min.x != anchor.max.x, high = anchor.min.y != anchor.max.y;
    // A rectangle in a corner hangs on that corner.
    if (pivot.x < 0) pivot = {wide ? 0.5f : anchor.min.x, high ? 0.5f : anchor.min.y};
    rect.setPivot(pivot);
    Vector2 lower = at - size * pivot, upper = lower + size;
    if (wide) lower.x = inset[0], upper.x = -inset[2];
    if (high) lower.y = inset[1], upper.y = -inset[3];
    rect.setAnchors(anchor.min, anchor.max);
    rect.setLower(lower);
    rect.setUpper(upper);
}

}  // namespace

void TemplateReader::fail(const SceneObject& object, const std::string& reason) const {
    Log::error(file_ + ": " + object.path() + ": " + reason);
}

std::shared_ptr<SceneObject> TemplateReader::read(const boost::json::value& from, std::string name) {
    if (!from.is_object()) throw FormatError("a template is an object");
    const auto root = build(from.get_object(), std::move(name), nullptr);
    for (const Fields& fields : std::exchange(fields_, {})) readFields(fields);
    return root;
}

std::shared_ptr<SceneObject> TemplateReader::build(const boost::json::object& from, std::string name,
                                                   SceneObject* parent) {
    if (const auto* own = from.if_contains("name")) name = readAs<std::string>(*own);
    const auto object = Scene::make(std::move(name));
    object->inert_ = true;
    object->parent_ = parent;
    const auto attempt = [&](auto&& part) {
        try {
            part();
        } catch (const std::exception&) {
            fail(*object, Exception::current().message());
        }
    };
    if (const auto* rect = from.if_contains("rect")) {
        addComponent(*object, "Rect", boost::json::object());
        attempt([&] { readRect(*object->rect(), *rect); });
    }
    for (const auto& member : from) {
        const std::string_view key = member.key();
        const boost::json::value& value = member.value();
        if (key[0] >= 'A' && key[0] <= 'Z') {
            if (value.is_array())
                for (const auto& each : value.get_array()) addComponent(*object, key, each);
            else
                addComponent(*object, key, value);
            continue;
        }
        attempt([&] {
            if (key == "active")
                object->activeSelf_ = readAs<bool>(value);
            else if (key == "tag")
                object->tag_ = readAs<std::string>(value);
            else if (key == "layer")
                object->layer_ = readAs<int>(value);
            else if (key == "at")
                object->localPosition_ = readAs<std::vector<float>>(value).size() == 3
                                             ? readAs<Vector3>(value)
                                             : Vector3(readAs<Vector2>(value));
            else if (key == "turn")
                object->localRotation_ = Quaternion::fromAngles({0, 0, readAs<float>(value)});
            else if (key == "scale")
                object->localScale_ = value.is_array() ? Vector3(readAs<Vector2>(value)) + Vector3{0, 0, 1}
                                                       : Vector3{1, 1, 1} * readAs<float>(value);
            else if (key != "name" && key != "rect" && key != "children")
                throw FormatError("an object has no \"" + std::string(key) + "\"");
        });
    }
    object->active_ = object->activeSelf_ && (!parent || parent->active_);
    if (const auto* children = from.if_contains("children")) {
        attempt([&] {
            for (const auto& child : children->as_array())
                object->children_.push_back(build(child.as_object(), "object", object.get()));
        });
    }
    return object;
}

void TemplateReader::addComponent(SceneObject& object, std::string_view name, const boost::json::value& from) {
    const ComponentClass* kind = Components::find(name);
    if (!kind) return fail(object, "there is no component " + std::string(name));
    const auto component = kind->make();
    component->class_ = kind;
    object.adopt(component);
    if (from.is_object() && !from.get_object().empty()) fields_.push_back({component, &from});
}

void TemplateReader::readFields(const Fields& fields) {
    Component& component = *fields.component;
    SceneObject& object = component.object();
    JsonRules rules = fieldRules;
    rules.read = [&](const Type& type, void* field, const boost::json::value& value) {
        if (auto kind = dynamic_cast<const FieldKind*>(type.extension)) {
            kind->read(field, value);
            return true;
        }
        auto kind = dynamic_cast<const LinkKind*>(type.extension);
        if (!kind) return false;
        const std::string path = readAs<std::string>(value);
        SceneObject* target = &object;
        for (std::string_view rest = path; target && !rest.empty();) {
            const std::size_t slash = std::min(rest.find('/'), rest.size());
            const std::string_view step = rest.substr(0, slash);
            rest.remove_prefix(std::min(slash + 1, rest.size()));
            if (step == "..")
                target = target->parent_;
            else if (step != ".")
                target = target->find(step).get();
        }
        if (!target) throw ArgumentError("there is no object at \"" + path + "\"");
        if (!kind->find(field, *target)) throw ArgumentError("the object at \"" + path + "\" has no " + type.name());
        return true;
    };
    for (const auto& [name, value] : fields.from->get_object()) {
        const std::string_view field(name);
        const Type::Member* member = component.class_->type->member(field);
        const std::string place = component.class_->name + "." + std::string(field) + ": ";
        if (!member) {
            fail(object, place + "there is no such field");
            continue;
        }
        try {
            readJson(member->type(), member->at(component.class_->self(&component)), value, rules);
        } catch (const std::exception&) {
            fail(object, place + Exception::current().message());
        }
    }
}

}  // namespace engine
