#pragma once

#include "engine/graphic.h"
#include "ui/widget_binder.h"

namespace TorqStage::UI {

// Texts with placeholders: "Lv.{level}/{max}". "{}" is plain text.
struct TextTemplateHelper {
    // Splits a text into its parts; `onMatch` gets the name and the index of each placeholder's part.
    static void parseVariables(const std::string& rawText, std::vector<std::string>& parts,
                               const std::function<void(const std::string&, std::size_t)>& onMatch);
    static std::string writeTemplate(const std::vector<std::string>& parts);
};

// Shows a text that follows the scope. What the control shows in its template is a template itself; "text" replaces
// what is shown, "template" the whole template.
class WidgetTextBinder : public WidgetBinder {
public:
    void changeTemplate(const std::string& text);
    bool started() const { return started_; }
    std::vector<std::string> missingKeys() const;  // placeholders that nobody has written, for checks

protected:
    void onCreated() override { findControl(myText_); }
    void onStarted() override;
    void restart() override;
    void monitorProperties() override;
    void unmonitorAllProperties() override;
    virtual void changeText(const std::string& text) { setText(text); }
    virtual std::string getText() const { return myText_ ? myText_->text() : ""; }
    virtual void setText(const std::string& text);

    engine::Link<engine::Text> myText_;
    bool canChangeText_ = false, canChangeTemplate_ = false;

private:
    struct Placeholder {
        std::string name;
        std::size_t part;  // of the template
        Ref<Registration> watch;
    };
    void watchPlaceholders();
    void writeTemplate() { setText(TextTemplateHelper::writeTemplate(template_)); }

    std::vector<std::string> template_;
    std::vector<Placeholder> placeholders_;
    bool started_ = false;

    BOOST_DESCRIBE_CLASS(WidgetTextBinder, (WidgetBinder), (), (myText_, canChangeText_, canChangeTemplate_), ())
};

// Replaces the key that its control shows by the player's text for it.
class LocalizedText final : public engine::Component {
    void onCreated() override;
    BOOST_DESCRIBE_CLASS(LocalizedText, (engine::Component), (), (), ())
};

}  // namespace TorqStage::UI
