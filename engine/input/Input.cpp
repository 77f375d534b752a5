/*
 * Queues what the system or a test reports and plays it back once a frame, so that everyone sees
 * one steady picture of keys, touches and text. Handle turns SDL events into calls such as Press
 * and PressKey, which append closures to state.incoming. Step clears what belonged to the last
 * frame, lets a waiting finger begin, and runs the closures in order until one sets
 * state.mustWait. Then it brings the result to Pointers and, if there is one, to the captor. The
 * getters read that same state until the next Step.
 */
#include "engine/input/Input.h"

#include "engine/core/Clock.h"
#include "engine/core/Program.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Window.h"
#include "engine/input/Keyboard.h"
#include "engine/input/Pointers.h"

#include <SDL.h>

#include <bitset>

namespace Engine
{

namespace
{

/// A finger that came while another was down, where only one counts. Who plays fast with two thumbs sets the one down before he lifts
/// the other.
struct NextFinger
{
    int id;
    Vector2 at, latest; // where it came down, and where it is
    double since;
    bool isUp = false; // it was quicker than the first
};

struct State
{
    // The front one may run again in the next frame, as one that has to wait is not removed. Until
    // it goes through, it must change nothing that a second run would add to.
    std::deque<std::function<void()>> incoming;
    bool mustWait = false; // the change at hand would hide one that nobody has seen yet: it and all later ones are for the next frame
    // A key's number is its bit, so Key must stay below 128. Of these only down outlasts a frame.
    std::bitset<128> down, wentDown, wentUp, repeated;
    std::vector<Touch> touches;
    // There is room for one: a third finger takes the place of a second that still waits.
    std::optional<NextFinger> next;
    Vector2 pointer;
    float wheel = 0;
    std::string typed, composing;
    bool anyDown = false, isMultiTouchEnabled = true, isTyping = false;
    void (*captor)() = nullptr;
    bool isHidden = false; // from the rest of this frame
} state;

// Counts on Ended and Cancelled being the last two phases, as Step does when it removes touches.
bool IsHeld(const Touch& touch) { return touch.phase < Touch::Phase::Ended; }
bool IsNextsTurn() { return state.next && std::ranges::none_of(state.touches, IsHeld); } // it begins with the coming frame

void Begin(int id, Vector2 at)
{
    // An id may stand in the list only once. When the left button is released and pressed again in
    // one frame, the ended touch still has -1, so the press waits until Step has removed it.
    const auto former = std::ranges::find(state.touches, id, &Touch::id);
    if (former != state.touches.end())
    {
        if (IsHeld(*former)) former->phase = Touch::Phase::Cancelled; // its release was lost
        state.mustWait = true;
        return;
    }
    if (IsNextsTurn())
    {
        state.mustWait = true;
        return;
    }
    if (!state.isMultiTouchEnabled && std::ranges::any_of(state.touches, IsHeld))
    {
        state.next = {id, at, at, Frame.RealTime};
        return;
    }
    state.touches.push_back({id, at, at, Touch::Phase::Began});
    state.pointer = at;
    state.anyDown = true;
}

/// However fast a flick is, it is seen to begin, to move and to end, each in a frame of its own: a slow phone has few of them.
void Change(int id, Vector2 at, Touch::Phase phase)
{
    // What the waiting finger does is only noted, for BeginNext to play back. Once its turn has
    // come, its changes stay in the queue until BeginNext has dealt with it.
    if (state.next && state.next->id == id)
    {
        if (IsNextsTurn()) state.mustWait = true;
        else if (!state.next->isUp)
        {
            state.next->latest = at;
            state.next->isUp = phase == Touch::Phase::Ended;
        }
        return;
    }
    state.pointer = at;
    for (Touch& touch : state.touches)
    {
        if (touch.id != id || !IsHeld(touch)) continue;
        // Moves add up within a frame, but nothing may follow Began, and Ended may not follow
        // Moved. A press, a move and a release that arrive together therefore take three frames. A
        // resting touch is Stationary and may end at once.
        state.mustWait |= touch.phase == Touch::Phase::Began || (touch.phase == Touch::Phase::Moved && phase == Touch::Phase::Ended);
        if (state.mustWait) continue;
        touch.position = at;
        touch.phase = phase;
    }
}

Key KeyOf(SDL_Scancode code)
{
    // SDL and Key both list these without gaps, so the distance from the first carries over:
    // SDL_SCANCODE_3 is 2 past SDL_SCANCODE_1 and gives Digit3. Zero follows 9 in SDL but precedes
    // 1 in Key, so it is looked up below.
    if (code >= SDL_SCANCODE_A && code <= SDL_SCANCODE_Z) return Key(int(Key::A) + code - SDL_SCANCODE_A);
    if (code >= SDL_SCANCODE_1 && code <= SDL_SCANCODE_9) return Key(int(Key::Digit1) + code - SDL_SCANCODE_1);
    if (code >= SDL_SCANCODE_F1 && code <= SDL_SCANCODE_F12) return Key(int(Key::F1) + code - SDL_SCANCODE_F1);
    static const std::map<int, Key> others = {{SDL_SCANCODE_0, Key::Digit0},
                                              {SDL_SCANCODE_ESCAPE, Key::Escape},
                                              {SDL_SCANCODE_AC_BACK, Key::Escape},
                                              {SDL_SCANCODE_RETURN, Key::Enter},
                                              {SDL_SCANCODE_KP_ENTER, Key::Enter},
                                              {SDL_SCANCODE_SPACE, Key::Space},
                                              {SDL_SCANCODE_TAB, Key::Tab},
                                              {SDL_SCANCODE_BACKSPACE, Key::Backspace},
                                              {SDL_SCANCODE_DELETE, Key::Delete},
                                              {SDL_SCANCODE_INSERT, Key::Insert},
                                              {SDL_SCANCODE_HOME, Key::Home},
                                              {SDL_SCANCODE_END, Key::End},
                                              {SDL_SCANCODE_PAGEUP, Key::PageUp},
                                              {SDL_SCANCODE_PAGEDOWN, Key::PageDown},
                                              {SDL_SCANCODE_LEFT, Key::Left},
                                              {SDL_SCANCODE_RIGHT, Key::Right},
                                              {SDL_SCANCODE_UP, Key::Up},
                                              {SDL_SCANCODE_DOWN, Key::Down},
                                              {SDL_SCANCODE_LSHIFT, Key::LeftShift},
                                              {SDL_SCANCODE_RSHIFT, Key::RightShift},
                                              {SDL_SCANCODE_LCTRL, Key::LeftControl},
                                              {SDL_SCANCODE_LGUI, Key::LeftCommand},
                                              {SDL_SCANCODE_RCTRL, Key::RightControl},
                                              {SDL_SCANCODE_LALT, Key::LeftAlt},
                                              {SDL_SCANCODE_RALT, Key::RightAlt},
                                              {SDL_SCANCODE_MINUS, Key::Minus},
                                              {SDL_SCANCODE_EQUALS, Key::Equals},
                                              {SDL_SCANCODE_LEFTBRACKET, Key::LeftBracket},
                                              {SDL_SCANCODE_RIGHTBRACKET, Key::RightBracket},
                                              {SDL_SCANCODE_BACKSLASH, Key::Backslash},
                                              {SDL_SCANCODE_SEMICOLON, Key::Semicolon},
                                              {SDL_SCANCODE_APOSTROPHE, Key::Quote},
                                              {SDL_SCANCODE_GRAVE, Key::Backquote},
                                              {SDL_SCANCODE_COMMA, Key::Comma},
                                              {SDL_SCANCODE_PERIOD, Key::Period},
                                              {SDL_SCANCODE_SLASH, Key::Slash}};
    const auto found = others.find(code);
    return found == others.end() ? Key::None : found->second;
}

/// One that has rested for longer only holds the phone.
void BeginNext()
{
    constexpr double longestWait = 0.5;
    // Step has removed the ended touches by now, so an empty list means that the first finger's
    // end has had a frame of its own.
    if (!state.next || !state.touches.empty()) return;
    const NextFinger finger = *std::exchange(state.next, std::nullopt);
    // The finger is dropped for good: its later moves and its release find no touch to change.
    if (Frame.RealTime - finger.since > longestWait) return;
    Begin(finger.id, finger.at); // a swipe that is under way keeps the place that it began at
    // The last one pushed to the front runs first, so the move comes before the release, and both
    // before whatever was queued since.
    if (finger.isUp) state.incoming.push_front([finger] { Change(finger.id, finger.latest, Touch::Phase::Ended); });
    if (finger.latest != finger.at) state.incoming.push_front([finger] { Change(finger.id, finger.latest, Touch::Phase::Moved); });
}

/// From the window's points, which count from above, to the screen's pixels.
Vector2 FromWindow(float x, float y, unsigned windowId)
{
    int width = 1, height = 1;
    if (SDL_Window* window = SDL_GetWindowFromID(windowId)) SDL_GetWindowSize(window, &width, &height);
    // In a window of 800 by 600, the point (200, 150) lies at the shares 0.25 and 0.75, counted
    // from the lower left.
    return Vector2(x / float(width), 1 - y / float(height)) * Screen::Size();
}

}

Key Input::CommandKey()
{
    static const bool isOnKeyboard = std::string_view(SDL_GetPlatform()) == "Mac OS X";
    return isOnKeyboard ? Key::LeftCommand : Key::LeftControl;
}

bool Input::IsDown(Key key)
{
    // Shortcuts can ask for LeftCommand on any system: where CommandKey is LeftControl, that one
    // counts too. WentDown and WentUp make no such exchange.
    if (key == Key::LeftCommand && CommandKey() != key && IsDown(CommandKey())) return true;
    return !state.isHidden && state.down[size_t(key)];
}
bool Input::WentDown(Key key) { return !state.isHidden && state.wentDown[size_t(key)]; }
bool Input::WentUp(Key key) { return !state.isHidden && state.wentUp[size_t(key)]; }
bool Input::IsAnyDown() { return !state.isHidden && state.anyDown; }
bool Keyboard::Repeats(Key key) { return !state.isHidden && state.repeated[size_t(key)]; }
bool Keyboard::IsAnyHeld() { return !state.isHidden && (state.down.any() || std::ranges::any_of(state.touches, IsHeld)); }
const std::vector<Touch>& Input::Touches()
{
    static const std::vector<Touch> none;
    return state.isHidden ? none : state.touches;
}
Vector2 Input::Pointer() { return state.pointer; }
float Input::Wheel() { return state.isHidden ? 0 : state.wheel; }
const std::string& Input::Typed()
{
    static const std::string nothing;
    return state.isHidden ? nothing : state.typed;
}
const std::string& Input::Composing() { return state.composing; }

void Input::BeginTyping(const Rect& screen)
{
    const SDL_Rect area{int(screen.x), int(Screen::Size().y - screen.Top()), int(screen.width), int(screen.height)};
    state.isTyping = true;
    SDL_SetTextInputRect(&area);
    if (SDL_WasInit(SDL_INIT_VIDEO)) SDL_StartTextInput();
}

void Input::EndTyping()
{
    state.composing.clear();
    state.isTyping = false;
    if (SDL_WasInit(SDL_INIT_VIDEO)) SDL_StopTextInput();
}

bool Keyboard::IsTyping() { return state.isTyping; }

void Input::SetMultiTouchEnabled(bool value) { state.isMultiTouchEnabled = value; }

void Input::Press(Vector2 screen, int id)
{
    state.incoming.push_back([=] { Begin(id, screen); });
}
void Input::Move(Vector2 screen, int id)
{
    state.incoming.push_back([=] { Change(id, screen, Touch::Phase::Moved); });
}
void Input::Release(Vector2 screen, int id)
{
    state.incoming.push_back([=] { Change(id, screen, Touch::Phase::Ended); });
}

void Input::CancelTouches()
{
    state.incoming.push_back([]
    {
        // After the focus is lost, releases may not arrive, so nothing may stay down. The keys are
        // let go without wentUp, and a release that does come later finds its bit clear and
        // reports nothing.
        for (Touch& touch : state.touches) touch.phase = Touch::Phase::Cancelled;
        state.next.reset();
        state.down.reset();
    });
}

void Input::Capture(void (*captor)())
{
    // Only a captor that follows none cancels; one that replaces another leaves the touches
    // running. The cancelling is queued, so it shows in the next Step.
    if (captor && !state.captor) CancelTouches();
    state.captor = captor;
}

void Input::PressKey(Key key)
{
    state.incoming.push_back([=]
    {
        // The system reports a held key as further presses, so a press of a key that is down
        // counts as a repeat and not as a new one.
        if (state.down[size_t(key)]) state.repeated.set(size_t(key));
        else state.wentDown.set(size_t(key)), state.anyDown = true;
        state.down.set(size_t(key));
        // in its place among the letters: a phone's keyboard takes back what it corrects, and writes it anew in the same frame
        if (key == Key::Backspace) state.typed += '\b';
    });
}

/// However short the press, one frame has all keys down that were down together: a slow machine would pass over Control and Z. Backspace
/// counts as it is written.
void Input::ReleaseKey(Key key)
{
    state.incoming.push_back([=]
    {
        // With Control down, Z down, Z up and Control up in one frame, the first two run and Z up
        // waits. Both releases follow in the next frame, where wentDown is empty again.
        state.mustWait = state.wentDown.any() && key != Key::Backspace;
        if (state.mustWait) return;
        if (state.down[size_t(key)]) state.wentUp.set(size_t(key));
        state.down.reset(size_t(key));
    });
}

void Input::TurnWheel(float steps)
{
    state.incoming.push_back([=] { state.wheel += steps; });
}
void Input::Type(std::string text)
{
    state.incoming.push_back([=]
    {
        state.typed += text;
        state.composing.clear();
    });
}

void Input::Handle(const SDL_Event& event)
{
    switch (event.type)
    {
    case SDL_KEYDOWN: PressKey(KeyOf(event.key.keysym.scancode)); break;
    case SDL_KEYUP: ReleaseKey(KeyOf(event.key.keysym.scancode)); break;
    case SDL_TEXTINPUT: Type(event.text.text); break;
    case SDL_TEXTEDITING: state.incoming.push_back([text = std::string(event.edit.text)] { state.composing = text; }); break;
    case SDL_MOUSEWHEEL: TurnWheel(event.wheel.preciseY); break;
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
    {
        // SDL can report a finger as a mouse with this id as well; taking both would count it
        // twice.
        if (event.button.which == SDL_TOUCH_MOUSEID) break;
        const int id = event.button.button == SDL_BUTTON_LEFT ? -1 : event.button.button == SDL_BUTTON_RIGHT ? -2 : -3;
        const Vector2 at = FromWindow(float(event.button.x), float(event.button.y), event.button.windowID);
        if (event.type == SDL_MOUSEBUTTONDOWN) Press(at, id);
        else Release(at, id);
        break;
    }
    case SDL_MOUSEMOTION:
    {
        if (event.motion.which == SDL_TOUCH_MOUSEID) break;
        const Vector2 at = FromWindow(float(event.motion.x), float(event.motion.y), event.motion.windowID);
        state.incoming.push_back([at] { state.pointer = at; });
        // Which buttons are down is not known here. A Move whose id has no running touch changes
        // none, so all three are sent.
        for (const int id : {-1, -2, -3}) Move(at, id);
        break;
    }
    case SDL_FINGERDOWN:
        // SDL gives shares of the window, counted from the top. The mask keeps the id from being
        // negative, so it can't meet the mouse's -1 to -3.
        Press(Vector2(event.tfinger.x, 1 - event.tfinger.y) * Screen::Size(), int(event.tfinger.fingerId & 0x7FFFFFFF));
        break;
    case SDL_FINGERMOTION:
        Move(Vector2(event.tfinger.x, 1 - event.tfinger.y) * Screen::Size(), int(event.tfinger.fingerId & 0x7FFFFFFF));
        break;
    case SDL_FINGERUP:
        Release(Vector2(event.tfinger.x, 1 - event.tfinger.y) * Screen::Size(), int(event.tfinger.fingerId & 0x7FFFFFFF));
        break;
    case SDL_WINDOWEVENT:
        if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) CancelTouches();
        break;
    default: break;
    }
}

void Input::Step()
{
    // What ended was kept for the rest of its frame. It has to go before BeginNext and the queue
    // run, as both wait for its place.
    std::erase_if(state.touches, [](const Touch& touch) { return touch.phase >= Touch::Phase::Ended; });
    for (Touch& touch : state.touches) touch.phase = Touch::Phase::Stationary;
    state.wentDown.reset();
    state.wentUp.reset();
    state.repeated.reset();
    state.anyDown = false;
    state.wheel = 0;
    state.typed.clear();
    BeginNext();
    for (; !state.incoming.empty(); state.incoming.pop_front())
    {
        state.incoming.front()();
        // The break skips pop_front, so the change that had to wait is the first to run in the
        // next frame.
        if (std::exchange(state.mustWait, false)) break;
    }
    // Comes before AnyDown and Pointers::Step, whose listeners would otherwise find the input
    // still hidden from the last frame.
    state.isHidden = false;
    const bool isLetGo = state.wentUp.any() || std::ranges::find(state.touches, Touch::Phase::Ended, &Touch::phase) != state.touches.end();
    if (state.anyDown || isLetGo) lastPress = Frame.RealTime;
    if (state.anyDown && !state.captor) AnyDown();
    Pointers::Step();
    if (!state.captor) return;
    Guard(state.captor);
    state.typed.clear();
    // In the frame of a cancellation the touches stay visible, or whoever follows one would not
    // learn that it is over. The rest of the frame is hidden even if the captor has just ended its
    // capture.
    state.isHidden = std::ranges::find(state.touches, Touch::Phase::Cancelled, &Touch::phase) == state.touches.end();
}

static const AtStart install(StartStage::Earliest, []
{
    Program::At(FrameStage::Input, Input::Step);
    Window::OnEvent = Input::Handle;
});

}
