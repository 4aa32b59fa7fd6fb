/*
 * Serves the widgets a user fills in or browses with: dropdowns, input fields and the embedded
 * browser. Most rows pass a script's value straight to the widget or read one back. The named
 * helpers are there for values that need checking first, and out-of-range limits, kinds and
 * initial choices are dropped without an error.
 */
#include "client/api/panels/PanelFunctions.h"
#include "client/ui/framework/widgets/layout/SmallWidgets.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/InputField.h"

namespace Ombrin {

using engine::Dropdown;
using engine::InputField;
using Voltis::PanelWidgets;

namespace {

constexpr auto InitDropdownValue = [](Dropdown& dropdown, std::vector<std::string> content, int index) {
    // Counted before the move below, after which content can no longer be relied on for its size.
    const auto count = static_cast<int>(content.size());
    dropdown.SetOptions(std::move(content));
    // With three options, 0 to 2 are set; -1 or 3 makes no choice here, though the new options
    // stay.
    if (index >= 0 && index < count)
        dropdown.SetValue(index);
};

constexpr auto GetCurDropdowmValue = [](Dropdown& dropdown) {
    // A dropdown without a caption reads as an empty string.
    return dropdown.Caption() ? dropdown.Caption()->GetText() : std::string();
};

constexpr auto SetInputLimit = [](InputField& field, int length) {
    // Negative lengths are ignored, so the former limit stays; 0 is passed on.
    if (length >= 0)
        field.SetCharacterLimit(length);
};

constexpr auto SetInputType = [](InputField& field, int type) {
    // Scripts choose by position, 0, 1 or 2, so the order of this array must not change.
    constexpr engine::InputKind kinds[] = {engine::InputKind::Standard, engine::InputKind::AutoCorrected,
                                           engine::InputKind::Password};
    // The sign is checked before the cast, which would turn a negative number into a huge one.
    if (type >= 0 && static_cast<std::size_t>(type) < std::size(kinds))
        field.SetKind(kinds[type]);
};

constexpr auto RegisterFunc = [](PanelWidgets& panel, int id, const std::string& name, const std::string& module,
                                 const std::string& function) {
    // Takes the id rather than the browser itself, so that a wrong id can be logged.
    if (const auto browser = panel.widgets.Get<UIBrowser>(id))
        browser->SetRegisterFunction(name, module, function);
    else
        engine::LogError("RegisterFunc: not a UIBrowser");
};

}

PanelRows FormFunctions() {
    return {
        {"InitDropdownValue", OfPanel(InitDropdownValue)},
        {"GetCurDropdowmValue", OfPanel(GetCurDropdowmValue)},
        {"SetDropdownEnable", OfPanel([](Dropdown& dropdown, bool enable) { dropdown.SetInteractive(enable); })},
        {"SetDropdownValue", OfPanel([](Dropdown& dropdown, int value) { dropdown.SetValue(value); })},
        {"DropdownShow", OfPanel([](Dropdown& dropdown) { dropdown.Show(); })},

        {"SetInputFieldValue",
         OfPanel([](InputField& field, std::string content) { field.SetText(std::move(content)); })},
        {"AddInputFieldValue",
         OfPanel([](InputField& field, const std::string& content) { field.SetText(field.GetText() + content); })},
        {"GetInputFieldValue", OfPanel([](InputField& field) { return field.GetText(); })},
        {"SetInputLimit", OfPanel(SetInputLimit)},
        {"SetInputType", OfPanel(SetInputType)},
        {"OnInputValueChanged",
         [](InputField& field, engine::Event<const std::string&>::Handler changed) {
             // Adds a handler and takes no earlier one off.
             field.changed.Add(std::move(changed));
         }},

        {"Navigate", [](UIBrowser& browser, const std::string& url) { browser.Navigate(url); }},
        {"RegisterFunc", RegisterFunc},
        {"EvalJS", [](UIBrowser& browser, const std::string& script) { browser.EvalJS(script); }},
        {"SetNewWindowMode", [](UIBrowser& browser, int mode) { browser.SetNewWindowMode(mode); }},
    };
}

}
