/*
 * Edits a line of text from the keyboard, and offers a list of choices to pick from. A click
 * focuses a field; from then on TakeKeys turns typed text and keys into changes of a UTF-8 string
 * and a byte cursor, and passes them through SetValue, which shows them and tells listeners. One
 * static pointer names the focused field, so fields take turns at the keyboard. A drop-down copies
 * a hidden item for each option, and what is picked goes through Select. A press elsewhere
 * unfocuses the one and closes the other.
 */
#include "engine/interface/InputField.h"

#include "engine/core/Clock.h"
#include "engine/core/Words.h"
#include "engine/drawing/Canvas.h"
#include "engine/input/Input.h"
#include "engine/input/Keyboard.h"
#include "engine/text/AsWritten.h"

namespace Engine
{

REGISTER(InputField)
REGISTER(DropDown)

/// Control and A have chosen all that the field at hand holds: what is typed next takes its place.
static bool isAllChosen = false;

// An equal value returns at once, so a listener that sets the same value again starts no endless
// round. The cursor goes to the end, so an edit in the middle must put it back afterwards, as
// Insert and TakeKeys do.
void InputField::SetValue(std::string to, bool isTold)
{
    if (value == to) return;
    value = std::move(to);
    cursor = value.size();
    Show();
    if (!isTold) return;
    Changed(value);
    change.Invoke(GetNode(), {&value, 1});
}

void InputField::OnPointerClick(PointerEvent&)
{
    if (IsInteractable()) Focus();
}

void InputField::Focus()
{
    if (IsFocused()) return;
    // This comes before BeginTyping, as the other field's Unfocus calls EndTyping and would end
    // what had just begun.
    if (focused) focused->Unfocus();
    focused = this;
    isAllChosen = false;
    cursor = value.size();
    const Ptr<Camera> camera = Camera::Main();
    const Rect area = GetNode().LocalRect();
    const Vector2 low = camera ? Vector2(camera->WorldToScreen(GetNode().ToWorld({area.x, area.y}))) : Vector2(),
                  high = camera ? Vector2(camera->WorldToScreen(GetNode().ToWorld({area.Right(), area.Top()}))) : Vector2();
    Input::BeginTyping({low.x, low.y, high.x - low.x, high.y - low.y});
    Show();
    Began();
}

void InputField::Unfocus()
{
    if (!IsFocused()) return;
    // Cleared first, so that Show draws no caret and an Unfocus called by a listener of Ended
    // returns at once.
    focused = nullptr;
    Input::EndTyping();
    Show();
    // Show doesn't slide an unfocused text; this brings a long line back to its beginning.
    if (text) SlideTo(0);
    Ended(value);
}

void InputField::UnfocusAny()
{
    if (focused) focused->Unfocus();
}

void InputField::OnDisabled()
{
    Unfocus();
    Control::OnDisabled();
}

/// Where the character before this place begins.
static size_t StepBack(std::string_view text, size_t at)
{
    // Bytes of the form 10xxxxxx continue a UTF-8 character, so they are passed over. In "é", two
    // bytes, place 2 steps over byte 1 and stops at 0. Place 0 stays 0.
    while (at > 0 && (text[--at] & 0xC0) == 0x80)
    {}
    return at;
}

// Works on a copy and sets it once at the end, so several characters typed together are told as
// one change.
void InputField::Insert(std::string_view typed)
{
    std::string next = value;
    size_t place = cursor;
    if (std::exchange(isAllChosen, false))
    {
        next.clear();
        place = 0;
        // Emptying the copy has already done the work of a leading backspace.
        if (typed.starts_with('\b')) typed.remove_prefix(1);
    }
    for (size_t at = 0; at < typed.size();)
    {
        const size_t begin = at;
        char32_t character = NextCharacter(typed, at);
        if (character == '\b')
        {
            // StepBack gets the old place, which exchange then returns as the end; at place 0
            // nothing is erased.
            const size_t end = std::exchange(place, StepBack(next, place));
            next.erase(place, end - place);
            continue;
        }
        if (Validate) character = Validate(next, character);
        // Zero from Validate refuses the character. The limit is counted in the copy: with a limit
        // of 3, "abc" followed by a typed backspace and d becomes "abd".
        const bool isAllowed =
            character != 0 && (character >= 0x20 || (character == '\n' && kind == InputKind::Lines)) &&
            (kind != InputKind::WholeNumber || (character >= '0' && character <= '9') || (character == '-' && place == 0)) &&
            (kind != InputKind::Name || character != '\n') && (mostCharacters <= 0 || CountCharacters(next) < mostCharacters);
        if (!isAllowed) continue;
        size_t ignored = 0;
        std::string piece(typed.substr(begin, at - begin));
        if (NextCharacter(piece, ignored) != character && character < 0x80) piece = char(character);
        next.insert(place, piece);
        place += piece.size();
    }
    SetValue(next);
    // SetValue may have put the cursor at the end, and a listener may have shortened the value:
    // hence the smaller of the two.
    cursor = std::min(place, value.size());
}

static bool IsPressedElsewhere(const Node& control)
{
    if (!Input::IsAnyDown() || Input::Touches().empty()) return false;
    const Node* top = Pointers::Top(Input::Pointer());
    return !top || !top->IsBelow(control);
}

void InputField::TakeKeys()
{
    if (!IsFocused()) return;
    const auto after = [&]
    {
        size_t at = cursor;
        if (at < value.size()) NextCharacter(value, at);
        return at;
    };
    const auto isPressed = [](Key key) { return Input::WentDown(key) || Keyboard::Repeats(key); };
    if (!Input::Typed().empty()) Insert(Input::Typed());
    if (isPressed(Key::Delete))
    {
        if (isAllChosen) Insert("\b");
        const size_t place = cursor;
        std::string next = value;
        SetValue(next.erase(place, after() - place));
        cursor = place;
    }
    for (const Key key : {Key::Left, Key::Right, Key::Home, Key::End})
        if (Input::WentDown(key)) isAllChosen = false;
    if (Input::WentDown(Key::A) && Input::IsDown(Key::LeftCommand)) isAllChosen = !value.empty();
    if (isPressed(Key::Left)) cursor = StepBack(value, cursor);
    if (isPressed(Key::Right)) cursor = after();
    if (Input::WentDown(Key::Home)) cursor = 0;
    if (Input::WentDown(Key::End)) cursor = value.size();
    if (Input::WentDown(Key::Enter))
    {
        if (kind == InputKind::Lines) Insert("\n");
        else
        {
            // Listeners may let go of this field; the reference keeps it alive until Unfocus is
            // done.
            const Ref<InputField> held(this);
            Submitted(value);
            submit.Invoke(GetNode(), {&value, 1});
            Unfocus();
            return;
        }
    }
    if (IsPressedElsewhere(GetNode())) Unfocus();
    else Show();
}

void InputField::Show()
{
    std::string shown = value;
    if (IsFocused()) shown.insert(std::min(cursor, shown.size()), Input::Composing());
    if (kind == InputKind::Password)
    {
        const int count = CountCharacters(shown);
        shown.clear();
        for (int i = 0; i < count; ++i) shown += "•";
    }
    const bool isChosen = IsFocused() && isAllChosen;
    if (text) text->SetText(isChosen ? "<color=#1F7FE8>" + AsWritten(shown) + "</color>" : AsWritten(shown));
    if (hint) hint->GetNode().SetActive(shown.empty());
    if (caret) caret->SetActive(IsFocused() && !isChosen && std::fmod(Frame.RealTime, 1.0) < 0.6);
    if (!text || !IsFocused() || isChosen) return;
    const bool isHidden = kind == InputKind::Password; // a dot has three bytes
    // The cursor counts bytes of the value, not of the dots: after "é1", 3 bytes but 2 characters,
    // the caret belongs at byte 6.
    SlideTo(isHidden ? size_t(CountCharacters(std::string_view(value).substr(0, cursor))) * 3 : cursor);
}

/// Puts the caret at this byte of what is shown. A line that is too long slides along with it.
void InputField::SlideTo(size_t place)
{
    const Rect room = text->GetNode().LocalRect();
    const float toMiddle = text->ShownSize() * 0.3f; // from the base line
    Vector3 at(room.x, room.Center().y - toMiddle);
    std::vector<TextCharacter>& characters = text->Characters();
    for (const TextCharacter& character : characters)
    {
        at = character.origin;
        if (character.index >= place) break;
        at.x += character.advance;
    }
    // With room from 0 to 200, a caret at 260 gives 200 - 260 = -60, and the whole line moves left
    // by 60. Text of several lines stays where it is.
    const float slide = text->LineCount() > 1 ? 0 : std::max(room.x, std::min(at.x, room.Right())) - at.x;
    for (TextCharacter& character : characters)
    {
        character.origin.x += slide;
        for (Vector3& corner : character.corners) corner.x += slide;
    }
    if (caret) caret->SetPosition(text->GetNode().ToWorld({at.x + slide, at.y + toMiddle}));
}

// ---- drop-downs

void DropDown::OnCreated()
{
    if (item) item->SetActive(false);
    if (list) list->SetActive(false);
    Select(selected, false);
}

void DropDown::SetOptions(std::vector<std::string> value)
{
    // The open items carry indexes into the old options, so they go first. Select then brings the
    // index into range without telling: 4 becomes 1 when two options are left.
    Close();
    options = std::move(value);
    Select(selected, false);
}

void DropDown::Select(int index, bool isTold)
{
    // Without options the upper bound is 0, not -1, so a selected 0 survives until options arrive.
    index = std::clamp(index, -1, std::max(int(options.size()) - 1, 0));
    const bool hasChanged = std::exchange(selected, index) != index;
    if (label) label->SetText(selected < 0 || options.empty() ? "" : options[size_t(selected)]);
    if (!hasChanged || !isTold) return;
    const Ref<DropDown> kept(this); // what is chosen may build its whole screen anew
    Changed(selected);
    if (!HasNode()) return;
    const std::string text = std::to_string(selected);
    change.Invoke(GetNode(), {&text, 1});
}

void DropDown::OnPointerClick(PointerEvent&)
{
    if (!IsInteractable()) return;
    if (IsOpen()) Close();
    else Open();
}

void DropDown::OnUpdate()
{
    if (IsOpen() && IsPressedElsewhere(GetNode())) Close();
}

void DropDown::Open()
{
    if (!list || !item) return;
    list->SetActive(true);
    for (int i = 0; i < int(options.size()); ++i)
    {
        const Ref<Node> one = item->Copy(item->Parent());
        one->SetActive(true);
        if (Text* text = one->GetBelow<Text>(true)) text->SetText(options[size_t(i)]);
        if (Button* button = one->GetBelow<Button>(true))
            button->Clicked.Add(*this, [this, i]
            {
                // Closing comes first, because what Select tells may destroy this drop-down.
                Close();
                Select(i);
            });
        items.push_back(one);
    }
}

void DropDown::Close()
{
    for (const Weak<Node>& one : std::exchange(items, {}))
        if (one) one->Destroy();
    if (list) list->SetActive(false);
}

}
