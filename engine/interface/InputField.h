#pragma once

#include "engine/interface/Button.h"
#include "engine/text/Text.h"

namespace Engine
{

NAMED_ENUM(InputKind, Text, Name, WholeNumber, Password, Lines)

/// A line to write in. One field at a time has the keyboard.
class InputField : public Control, public IPointerClick
{
    DESCRIBE(InputField, Control, text, hint, caret, kind, mostCharacters, change, submit)

public:
    const std::string& Value() const { return value; }
    void SetValue(std::string to, bool isTold = true);
    int MostCharacters() const { return mostCharacters; } // 0 for any number
    void SetMostCharacters(int count) { mostCharacters = count; }
    bool IsFocused() const { return focused.IfAlive() == this; }
    void Focus();
    void Unfocus();
    static void UnfocusAny();
    void TakeKeys(); // it does so each frame; one in a dialog that has captured the input needs the captor to call it

    Event<> Began; // it has got the keyboard
    Event<const std::string&> Changed, Submitted, Ended; // Ended: it lost the keyboard, however
    /// May refuse or replace a character.
    std::function<char32_t(const std::string& value, char32_t next)> Validate;

    void OnPointerClick(PointerEvent& event) override;

protected:
    void OnCreated() override { Show(); }
    void OnUpdate() override { TakeKeys(); }
    void OnDisabled() override;

private:
    void Insert(std::string_view typed);
    void Show();
    void SlideTo(size_t place);

    Weak<Text> text, hint;
    Weak<Node> caret;
    InputKind kind = InputKind::Text;
    int mostCharacters = 0;
    Binding change, submit;

    std::string value;
    size_t cursor = 0; // a byte in the value
    static inline Weak<InputField> focused;
};

/// Shows one of several choices, and all of them when it is touched.
class DropDown : public Control, public IPointerClick
{
    DESCRIBE(DropDown, Control, label, list, item, options, selected, change)

public:
    int Selected() const { return selected; } // -1: none of them
    void Select(int index, bool isTold = true);
    const std::vector<std::string>& Options() const { return options; }
    void SetOptions(std::vector<std::string> value);
    Event<int> Changed;
    bool IsOpen() const { return list && list->IsActiveSelf(); }
    void Open();
    void Close();

    void OnPointerClick(PointerEvent& event) override;

protected:
    void OnCreated() override;
    void OnUpdate() override;

private:
    Weak<Text> label;
    Weak<Node> list, item; // the item is copied for each choice; it holds a Button and a Text
    std::vector<std::string> options;
    int selected = 0;
    Binding change;
    std::vector<Weak<Node>> items;
};

}
