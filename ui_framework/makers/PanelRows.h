#pragma once

#include "engine/core/Describe.h"
#include "engine/core/Words.h"
#include "engine/scene/Component.h"
#include "foundation/utility/PlayerPrefs.h"

namespace Q7NModule::Fennix
{

/// A value that belongs to somebody else. Its control reads it in each frame and tells nobody, so who only looks changes nothing.
template <class T> struct PanelValue
{
    std::function<T()> get;
    std::function<void(const T&)> set;

    static PanelValue Of(T& variable)
    {
        return {[&variable] { return variable; }, [&variable](const T& value) { variable = value; }};
    }
    static PanelValue Stored(const std::string& key, T defaultValue = {})
    {
        const Core::StoredValue<std::conditional_t<std::same_as<T, bool>, int, T>> stored(key);
        return {[=] { return T(stored.Get(defaultValue)); }, [=](const T& value) { stored.Set(value); }};
    }
};

struct PanelButton
{
    std::string name;
    std::function<void()> click;
};

struct SliderRange
{
    float least, most;
    float step = 0; // of what is moved, from 0 on; 0 for any value
    std::string format = "{:.2f}";
};

/// One line of the makers' panel. A tab, a feature's cheats or a tool's settings are a list of these:
///     return std::vector{PanelRow::Info([] { return fmt::format("Trophies: {}", cup.Trophies()); }),
///                        PanelRow::Number("Add trophies", [](int count) { cup.Add(count); }),
///                        PanelRow::Buttons({{"Reset", [] { cup.Reset(); }}})};
class PanelRow
{
public:
    static PanelRow Heading(std::string text);
    static PanelRow Info(std::function<std::string()> text);
    static PanelRow Buttons(std::vector<PanelButton> buttons); // two side by side
    static PanelRow Switch(std::string name, PanelValue<bool> value);
    static PanelRow Slider(std::string name, SliderRange range, PanelValue<float> value);
    static PanelRow FreeSlider(std::string name, SliderRange range, PanelValue<float> value); // a number that is written counts as it is
    static PanelRow FreeSlider(std::string name, SliderRange range, PanelValue<int> value);
    static PanelRow Choice(std::string name, std::vector<std::string> options, PanelValue<int> index);
    static PanelRow Pick(std::string name, std::function<std::string()> chosen, std::function<void()> pick); // from a list of its own
    static PanelRow Text(std::string name, PanelValue<std::string> value); // set when the field loses the keyboard
    static PanelRow Lines(std::string name, PanelValue<std::string> value); // the same, with room for some lines
    /// A number to write. Text that is none is put back.
    template <class T> static PanelRow Value(std::string name, PanelValue<T> value)
    {
        return Text(std::move(name), Written(std::move(value)));
    }
    static PanelRow Entry(std::string name, std::function<void(const std::string& text)> enter); // with a button
    static PanelRow Number(std::string name, std::function<void(int number)> enter); // hears of no text that is no whole number

    /// Its controls can be used only then.
    PanelRow While(std::function<bool()> condition) const;
    /// It is seen only then.
    PanelRow ShownWhile(std::function<bool()> condition) const;
    /// Its name may change.
    PanelRow Named(std::function<std::string()> name) const;
    /// With a button that takes it away.
    PanelRow Removable(std::function<void()> remove) const;

private:
    friend class PanelRows;
    /// Makes the line below the node, and answers with what brings it up to date.
    using Make = std::function<std::function<void()>(Engine::Node& line)>;
    static PanelRow Field(std::string templateName, std::string name, PanelValue<std::string> value);
    static PanelRow SliderWithField(std::string name, SliderRange range, PanelValue<float> moved, PanelValue<std::string> written);

    /// "nan" and "inf" are none: no file could hold them.
    template <class T> static std::optional<T> NumberIn(std::string_view text)
    {
        T number{};
        const bool isNumber = Engine::FromText(number, Engine::Trim(text)) && std::isfinite(double(number));
        return isNumber ? std::optional(number) : std::nullopt;
    }
    template <class T> static PanelValue<std::string> Written(PanelValue<T> value)
    {
        return {[value] { return fmt::format("{}", value.get()); }, [value](const std::string& text)
        {
            if (const std::optional<T> number = NumberIn<T>(text)) value.set(*number);
        }};
    }
    PanelRow(std::string templateName, Make make) : templateName(std::move(templateName)), make(std::move(make)) {}

    std::string templateName;
    Make make;
};

/// Shows lines below each other on its node.
class PanelRows : public Engine::Component
{
    DESCRIBE(PanelRows, Component)

public:
    void Show(const std::vector<PanelRow>& rows);

protected:
    void OnUpdate() override { BringUpToDate(); }

private:
    friend class PanelRow;
    void BringUpToDate();
    std::string& TypedInto(const std::string& name) { return typed[heading + "/" + name]; }

    std::vector<std::function<void()>> refreshes;
    std::string heading; // over the lines that are being made
    std::map<std::string, std::string> typed; // into their entry fields, which have it again when they are made anew
};

}
