#pragma once

#include <boost/json/value.hpp>
#include <memory>
#include <string>
#include <vector>

#include "engine/scene_object.h"

namespace engine {

// Builds the inert tree of a template from its JSON. What is wrong is logged with its file and place, and leaves out
// just that component or field.
class TemplateReader {
public:
    explicit TemplateReader(std::string file) : file_(std::move(file)) {}
    std::shared_ptr<SceneObject> read(const boost::json::value& from, std::string name);

private:
    struct Fields {
        std::shared_ptr<Component> component;
        const boost::json::value* from;
    };
    std::shared_ptr<SceneObject> build(const boost::json::object& from, std::string name, SceneObject* parent);
    void addComponent(SceneObject& object, std::string_view name, const boost::json::value& from);
    void readFields(const Fields& fields);
    void fail(const SceneObject& object, const std::string& reason) const;

    std::string file_;
    std::vector<Fields> fields_;  // read once the whole tree is there, since they may link into it
};

}  // namespace engine
