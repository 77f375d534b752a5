/*
 * Builds the lines of a panel from templates and keeps their controls in step with values that
 * live elsewhere. A PanelRow is a template name and a function that fills the new line, connects
 * its controls to setters and answers with a refresh, or with nothing if the line never changes.
 * PanelRows makes the lines in order and keeps the refreshes, which run at once and then in each
 * update. While, ShownWhile, Named and Removable wrap that function in another, so they can be
 * chained and leave the row they are called on unchanged.
 */
#include "ui_framework/makers/PanelRows.h"

#include "engine/interface/InputField.h"
#include "engine/interface/Layout.h"
#include "engine/scene/Template.h"

namespace Q7NModule::Fennix
{

using namespace Engine;

REGISTER(PanelRows)

static void SetText(const Node& line, std::string_view where, const std::string& text) { line.Find(where)->Get<Text>()->SetText(text); }

PanelRow PanelRow::Heading(std::string text)
{
    return {"PanelHeading", [text = std::move(text)](Node& line)
    {
        SetText(line, "Text", text);
        // Lines are made from top to bottom, so an Entry further down finds this as the first part
        // of its key: under "Gold", the entry "Add" keeps its text as "Gold/Add".
        line.GetAbove<PanelRows>()->heading = text;
        return nullptr;
    }};
}

PanelRow PanelRow::Info(std::function<std::string()> text)
{
    return {"PanelInfo", [text = std::move(text)](Node& line) { return [&line, text] { SetText(line, ".", text()); }; }};
}

PanelRow PanelRow::Buttons(std::vector<PanelButton> buttons)
{
    return {"PanelButtons", [buttons = std::move(buttons)](Node& line)
    {
        for (const PanelButton& button : buttons)
        {
            const Ref<Node> node = Template::Named("SmallButton")->Make(line);
            SetText(*node, "Label", button.name);
            node->Get<Button>()->Clicked.Add(*node, button.click);
        }
        return nullptr;
    }};
}

PanelRow PanelRow::Switch(std::string name, PanelValue<bool> value)
{
    return {"PanelSwitch", [name = std::move(name), value = std::move(value)](Node& line)
    {
        SetText(line, "Name", name);
        Toggle* toggle = line.GetBelow<Toggle>(true);
        toggle->Changed.Add(line, value.set);
        return [=] { toggle->SetOn(value.get(), false); };
    }};
}

static float OnStep(const SliderRange& range, float moved) // halves go to the even step
{
    // With a step of 0.5, 1.25 is 2.5 steps and becomes 2 steps, so 1.0; 1.75 is 3.5 steps and
    // becomes 4, so 2.0.
    return range.step > 0 ? std::nearbyint(moved / range.step) * range.step : moved;
}

PanelRow PanelRow::Slider(std::string name, SliderRange range, PanelValue<float> value)
{
    return {"PanelSlider", [name = std::move(name), range = std::move(range), value = std::move(value)](Node& line)
    {
        SetText(line, "Name", name);
        Engine::Slider* slider = line.GetBelow<Engine::Slider>(true);
        slider->SetRange(range.least, range.most);
        // Only the value is put on a step here. The next refresh reads it back and moves the
        // handle there: with a step of 0.5, a drag to 1.3 sets 1.5.
        slider->Changed.Add(line, [=](float moved) { value.set(OnStep(range, moved)); });
        return [=, &line]
        {
            const float now = value.get();
            slider->SetValue(now, false);
            SetText(line, "Value", fmt::format(fmt::runtime(range.format), now));
        };
    }};
}

PanelRow PanelRow::FreeSlider(std::string name, SliderRange range, PanelValue<float> value)
{
    // Only the slider's way in goes through OnStep; the field below sets its number unrounded.
    const PanelValue<float> moved{value.get, [=](float to) { value.set(OnStep(range, to)); }};
    const auto shown = [=] { return fmt::format(fmt::runtime(range.format), value.get()); };
    const PanelValue<std::string> written{shown, [=](const std::string& text)
    {
        // With "{:.2f}", 0.126 is shown as 0.13. Leaving the field without a change would
        // otherwise set 0.13 and lose the rest.
        if (text == shown()) return; // which may be shorter than the number
        if (const std::optional<float> number = NumberIn<float>(text)) value.set(*number);
    }};
    return SliderWithField(std::move(name), range, moved, written);
}

PanelRow PanelRow::FreeSlider(std::string name, SliderRange range, PanelValue<int> value)
{
    // The cast drops the fraction, so a handle at 3.9 sets 3.
    const PanelValue<float> moved{[=] { return float(value.get()); }, [=](float to) { value.set(int(to)); }};
    return SliderWithField(std::move(name), std::move(range), moved, Written(value));
}

// Borrows the make function of a Text row for the same line, so the "PanelFreeSlider" template
// needs a "Name" and an input field besides its slider. The template name of that Text row is not
// used.
PanelRow PanelRow::SliderWithField(std::string name, SliderRange range, PanelValue<float> moved, PanelValue<std::string> written)
{
    return {"PanelFreeSlider", [=, field = Text(std::move(name), std::move(written))](Node& line)
    {
        Engine::Slider* slider = line.GetBelow<Engine::Slider>(true);
        slider->SetRange(range.least, range.most);
        slider->Changed.Add(line, moved.set);
        return [=, refresh = field.make(line)]
        {
            refresh();
            slider->SetValue(moved.get(), false);
        };
    }};
}

PanelRow PanelRow::Choice(std::string name, std::vector<std::string> options, PanelValue<int> index)
{
    return {"PanelChoice", [name = std::move(name), options = std::move(options), index = std::move(index)](Node& line)
    {
        SetText(line, "Name", name);
        DropDown* choice = line.GetBelow<DropDown>(true);
        choice->SetOptions(options);
        choice->Changed.Add(line, index.set);
        return [=] { choice->Select(index.get(), false); };
    }};
}

PanelRow PanelRow::Pick(std::string name, std::function<std::string()> chosen, std::function<void()> pick)
{
    return {"PanelPick", [name = std::move(name), chosen = std::move(chosen), pick = std::move(pick)](Node& line)
    {
        SetText(line, "Name", name);
        line.Find("Chosen")->Get<Button>()->Clicked.Add(line, pick);
        return [&line, chosen] { SetText(line, "Chosen/Text", chosen()); };
    }};
}

PanelRow PanelRow::Text(std::string name, PanelValue<std::string> value) { return Field("PanelField", std::move(name), std::move(value)); }
PanelRow PanelRow::Lines(std::string name, PanelValue<std::string> value) { return Field("PanelLines", std::move(name), std::move(value)); }

PanelRow PanelRow::Field(std::string templateName, std::string name, PanelValue<std::string> value)
{
    return {std::move(templateName), [name = std::move(name), value = std::move(value)](Node& line)
    {
        SetText(line, "Name", name);
        InputField* field = line.GetBelow<InputField>(true);
        field->Ended.Add(line, value.set);
        return [=]
        {
            // A refresh in each frame would overwrite what is being typed. Once the focus is gone
            // the value is shown again, which also replaces text that the setter did not take.
            if (!field->IsFocused()) field->SetValue(value.get(), false);
        };
    }};
}

PanelRow PanelRow::Entry(std::string name, std::function<void(const std::string&)> enter)
{
    return {"PanelEntry", [name = std::move(name), enter = std::move(enter)](Node& line)
    {
        SetText(line, "Name", name);
        InputField* field = line.GetBelow<InputField>(true);
        // The reference stays valid while other entries are added, because a std::map does not
        // move its elements. Two entries of the same name under the same heading share one text.
        std::string& typed = line.GetAbove<PanelRows>()->TypedInto(name);
        field->SetValue(typed, false);
        field->Changed.Add(line, [&typed](const std::string& text) { typed = text; });
        line.Find("Enter")->Get<Button>()->Clicked.Add(line, [=] { enter(field->Value()); });
        return nullptr;
    }};
}

PanelRow PanelRow::Number(std::string name, std::function<void(int)> enter)
{
    return Entry(std::move(name), [enter = std::move(enter)](const std::string& text)
    {
        // For text such as "abc" nothing is called, and the text stays in the field to be
        // corrected.
        if (const std::optional<int> number = NumberIn<int>(text)) enter(*number);
    });
}

PanelRow PanelRow::While(std::function<bool()> condition) const
{
    return {templateName, [make = make, condition = std::move(condition)](Node& line)
    {
        return [&line, refresh = make(line), condition]
        {
            // Headings, buttons and entries answer with nullptr, which makes an empty
            // std::function; calling that would throw std::bad_function_call.
            if (refresh) refresh();
            // The controls are looked up anew each time, so those that were added to the line
            // after it was made are reached too.
            for (Control* control : line.GetAllBelow<Control>(true)) control->SetInteractable(condition());
        };
    }};
}

PanelRow PanelRow::ShownWhile(std::function<bool()> condition) const
{
    return {templateName, [make = make, condition = std::move(condition)](Node& line)
    {
        return [&line, refresh = make(line), condition]
        {
            // This comes before the refresh, so a line that appears is up to date in the same
            // call, and a hidden one does not read its value. PanelRows runs this closure, not the
            // line, so a hidden line can come back.
            line.SetActive(condition());
            if (refresh && line.IsActiveSelf()) refresh();
        };
    }};
}

PanelRow PanelRow::Named(std::function<std::string()> name) const
{
    return {templateName, [make = make, name = std::move(name)](Node& line)
    {
        return [&line, refresh = make(line), name]
        {
            // Replaces the fixed name that make has written. An Entry still keeps its typed text
            // under the fixed one, so a changing name does not lose it.
            SetText(line, "Name", name());
            if (refresh) refresh();
        };
    }};
}

PanelRow PanelRow::Removable(std::function<void()> remove) const
{
    return {templateName, [make = make, remove = std::move(remove)](Node& line)
    {
        Template::Named("PanelRemove")->Make(line)->Get<Button>()->Clicked.Add(line, remove);
        return make(line);
    }};
}

// ---- the lines

void PanelRows::Show(const std::vector<PanelRow>& rows)
{
    // The refreshes hold plain pointers and references into the old lines, so they go before the
    // nodes do. The typed texts are kept, for entries that are made again.
    refreshes.clear();
    // Entries above the first heading thus get a key such as "/Add", not one under the last
    // heading of the former rows.
    heading.clear();
    while (GetNode().ChildCount() > 0) GetNode().Child(0).DestroyNow();
    for (const PanelRow& row : rows)
    {
        const Ref<Node> line = Template::Named(row.templateName)->Make(GetNode());
        // Each line is guarded by itself, so one that throws while it is made does not keep those
        // after it from being shown. Lines without a refresh are not kept here.
        if (std::function<void()> refresh = Guard([&] { return row.make(*line); })) refreshes.push_back(std::move(refresh));
    }
    // Fills the new lines now, so they do not show the template's texts until the next update.
    BringUpToDate();
}

/// A line that fails is reported once, and stays as it is.
void PanelRows::BringUpToDate()
{
    // The true after the comma is what a refresh that succeeds answers with. One that throws gives
    // false and is erased, so it does not run in later frames.
    std::erase_if(refreshes, [](const std::function<void()>& refresh) { return !Guard([&] { return refresh(), true; }); });
}

}
