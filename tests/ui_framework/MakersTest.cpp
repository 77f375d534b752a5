/*
 * Covers the tools that testers have inside the game: hot keys, cheat buttons and the panel that
 * holds them. Operations are marked with text when a class is registered; hot keys come from
 * binding an object, and cheat buttons from an object that has entered. The fixtures send real key
 * and finger input, advance frames and then look at what the object recorded or what the panel's
 * controls show. Bindings, panel and speed are shared between cases, so several undo at the end
 * what they changed.
 */
#include "tests/ui_framework/ScreenTest.h"

#include "engine/interface/InputField.h"
#include "engine/scene/Scene.h"
#include "foundation/utility/ProfileHooks.h"
#include "ui_framework/makers/CheatManager.h"
#include "ui_framework/makers/FennixManager.h"
#include "ui_framework/makers/GameSpeed.h"
#include "ui_framework/makers/HotKeys.h"

using namespace Engine;
using namespace Q7NModule;
using namespace Q7NModule::Fennix;
using HotKeyView::HotKeyBinding, HotKeyView::HotKeyHelper;
using Thimbrel::DebugTools;

namespace
{

// Records which of its operations ran. The two copy operations share LeftControl and Z so that the
// choice between a short and a longer combination can be seen.
class Desk : public Object
{
    DESCRIBE(Desk, void, Copy, CopyAll, Wipe, Sharpen)

public:
    std::string done;

protected:
    void Copy() { done += "copy "; }
    void CopyAll() { done += "all "; }
    void Wipe() { done += "wipe "; }
    void Sharpen() { done += "sharpen "; }
};
// A mark names its kind, the operation and a text; for hot keys the part before the colon holds
// the keys and the rest is the description.
REGISTER(Desk, {"HotKey", "Copy", "LeftControl+Z: Copies"}, {"HotKey", "CopyAll", "LeftControl+LeftShift+Z: Copies all"},
         {"HotKey", "Wipe", "Tab+LeftAlt: Wipes"}, {"Cheat", "Wipe", "Wipe it"})

class WritingDesk : public Desk
{
    // Naming Desk as the base lets the marks registered for Desk count for this class too.
    DESCRIBE(WritingDesk, Desk, Write)
    void Write() { done += "write "; }
};
REGISTER(WritingDesk, {"HotKey", "Write", "S: Writes"}, {"Cheat", "Write", "Write it"})

class MakersTest : public ScreenTest
{
protected:
    MakersTest()
    {
        // The tools ask this hook before they answer; cases replace it to play someone who is no
        // tester.
        ProfileHooks::IsEnableCheat = [] { return true; };
    }

    static void Press(std::initializer_list<Key> keys)
    {
        for (const Key key : keys)
        {
            // The step after each key puts the presses into separate frames, in the order given.
            // Release lets go of its keys within a single frame.
            Input::PressKey(key);
            Step();
        }
    }
    static void Release(std::initializer_list<Key> keys)
    {
        for (const Key key : keys) Input::ReleaseKey(key);
        Step();
    }
    std::string Done() { return std::exchange(desk->done, {}); }

    Ref<WritingDesk> desk = New<WritingDesk>();
};

TEST_F(MakersTest, TheHotKeyWithTheMostKeysIsCalled)
{
    HotKeyHelper::AddKeyBindings(*desk);
    using enum Key;
    Press({LeftControl, Z});
    EXPECT_EQ(Done(), "copy ");
    Release({Z});
    // LeftControl is still down, so both copy combinations are complete here; three keys win over
    // two and only "all" is recorded.
    Press({LeftShift, Z});
    EXPECT_EQ(Done(), "all ");
    Release({LeftControl, LeftShift, Z});

    Press({A, S});
    EXPECT_EQ(Done(), "write ") << "other keys may be held";
    Release({A, S});

    // Both keys go down and up again before the first step, so no frame ever finds them held.
    for (const Key key : {LeftControl, Z}) Input::PressKey(key);
    Release({Z, LeftControl});
    Step();
    EXPECT_EQ(Done(), "copy ") << "a slow frame hides no short press";
    Press({LeftControl});
    Input::PressKey(Z);
    Release({LeftControl, Z});
    Step();
    EXPECT_EQ(Done(), "copy ") << "nor one of whose keys the first is let go first";

    const Ref<WritingDesk> other = New<WritingDesk>();
    HotKeyHelper::AddKeyBindings(*other);
    // Takes away only the bindings of this object; those of the other one of the same class go on.
    HotKeyHelper::RemoveKeyBindings(*desk);
    Press({S});
    EXPECT_EQ(Done(), "");
    EXPECT_EQ(other->done, "write ");
    Release({S});
}

TEST_F(MakersTest, AKeyThatMayBeginALongerCombinationWaits)
{
    HotKeyHelper::AddKeyBindings(*desk);
    using enum Key;
    // The combination is complete but could still grow, so it is held back until LeftAlt is let
    // go.
    Press({Tab, LeftAlt}); // left Alt also begins the keys for the speed
    EXPECT_EQ(Done(), "");
    Release({LeftAlt});
    EXPECT_EQ(Done(), "wipe ");

    // Tab was never released, so the waiting combination is complete again; the bracket then
    // finishes the longer one, which sets the speed to 10 and drops the shorter.
    Press({LeftAlt, RightBracket});
    EXPECT_EQ(GameSpeed::Get(), 10);
    Release({Tab, LeftAlt, RightBracket});
    EXPECT_EQ(Done(), "") << "the longer combination took its place";
    // The time scale is global and would otherwise stay at 10.
    GameSpeed::SlowSpeed();
    EXPECT_EQ(Frame.TimeScale, 1);
}

TEST_F(MakersTest, OnlyTestersWhoAreNotWritingHaveHotKeys)
{
    HotKeyHelper::AddKeyBindings(*desk);
    const auto write = [this]
    {
        Press({Key::S});
        Release({Key::S});
        return Done();
    };
    EXPECT_EQ(write(), "write ");
    Input::BeginTyping({});
    EXPECT_EQ(write(), "");
    Input::EndTyping();
    // The hook is asked when a key is pressed, not when it is bound, so bindings made earlier fall
    // silent as well.
    ProfileHooks::IsEnableCheat = [] { return false; };
    EXPECT_EQ(write(), "");
}

TEST_F(MakersTest, AllHotKeysNameKeysThatThereAre)
{
    int count = 0;
    for (const Description* description : Description::Registered())
        for (const MarkedOperation& marked : MarkedOperations(*description, "HotKey"))
        {
            EXPECT_FALSE(HotKeyBinding(marked).ToString().ends_with(": ")) << description->name << "::" << marked.operation->name;
            ++count;
        }
    // The loop would also pass if nothing were registered; this makes sure that it looked at
    // something.
    EXPECT_GT(count, 5);
}

TEST_F(MakersTest, ThePanelKnowsTheButtonsOfWhatIsOnTheScreen)
{
    const auto names = []
    {
        std::string all;
        for (const CheatInfo& info : CheatManager::GetCheatInfos()) all += std::string(info.buttonName) + ";";
        return all;
    };
    Ref<Desk> plain = New<Desk>();
    DebugTools::Entered(*plain);
    DebugTools::Entered(*desk);
    // The desk has already entered, and adding it once more must not double its buttons.
    CheatManager::AddCheatButtons(*desk);
    // The plain desk entered first and has one button. The other lists its own operation before
    // the inherited one, so index 1 is "Write it".
    EXPECT_EQ(names(), "Wipe it;Write it;Wipe it;");
    CheatManager::GetCheatInfos()[1].Invoke();
    EXPECT_EQ(Done(), "write ");
    // Meant for Desk, it also applies to the derived class, so it appears once for each of the two
    // objects, after their own buttons.
    const ListEntry beside(CheatManager::Beside, 0, CheatManager::On<Desk>({"Tidy it", [] {}}));
    std::string all;
    for (const PanelButton& button : CheatManager::Buttons()) all += button.name + ";";
    EXPECT_EQ(all, "Wipe it;Tidy it;Write it;Wipe it;Tidy it;") << "what belongs to one screen stands together";
    // Only the buttons of the object that left are removed; the plain desk keeps its own.
    DebugTools::Left(*desk);
    EXPECT_EQ(names(), "Wipe it;");
}

TEST_F(MakersTest, TheListShowsTheHotKeysAndClosesAtATouch)
{
    HotKeyHelper::AddKeyBindings(*desk);
    Press({Key::F1});
    Release({Key::F1});
    Step(12);
    const Text* list = Scenes::Kept().Root().FindBelow("HotKeyView")->FindBelow("Local")->Get<Text>();
    // The keys are written out again with spaces around the plus signs, unlike in the registered
    // text.
    EXPECT_NE(list->GetText().find("<color=#FAD656>LeftControl + LeftShift + Z</color>: Copies all\n"), std::string::npos);
    EXPECT_TRUE(list->GetNode().IsActive());
    Shoot("hot-keys");
    Finger::Tap({360, 100});
    Step(12);
    EXPECT_FALSE(list->GetNode().IsActive());
}

// ---- the panel

class PanelTest : public MakersTest
{
protected:
    static void Hold(int fingers, int frames)
    {
        // Fingers go down together at x = 100, 250, 400 and so on, each with its own number, and
        // the hold lasts for the given frames.
        for (int i = 0; i < fingers; ++i) Input::Press({100.f + 150 * float(i), 500}, i);
        Step(frames);
        for (int i = 0; i < fingers; ++i) Input::Release({100.f + 150 * float(i), 500}, i);
        Step(2);
    }
    static Node& Panel() { return *Scenes::Kept().Root().FindBelow("FennixObject"); }
    template <class T> static T& Find(std::string_view name) // by the line's name
    {
        for (const Text* text : Panel().GetAllBelow<Text>())
            if (text->GetText() == name)
            {
                // A line's control stands beside its label under the same parent, while a button's
                // caption lies inside the button, so the search goes below the parent first and
                // then upwards. A text with neither is passed over and the next one of that name
                // is tried.
                if (T* control = text->GetNode().Parent()->GetBelow<T>()) return *control;
                if (T* control = text->GetNode().GetAbove<T>()) return *control;
            }
        throw std::runtime_error(fmt::format("there is no {}", name));
    }

private:
    /// Those of the game come after it: they want a phone.
    const ListEntry<decltype(FennixManager::Tabs)> first{FennixManager::Tabs, 0,
                                                         [] { return PanelTab{"First", [] { return std::vector<PanelRow>(); }}; }};
};

TEST_F(PanelTest, ThreeFingersOfATesterOpenIt)
{
    Input::SetMultiTouchEnabled(true);
    Hold(2, 60);
    EXPECT_FALSE(FennixManager::IsActive());
    // 29 frames are too short and 36 below are enough. The long hold between them shows that time
    // does not help someone who is no tester.
    Hold(3, 29);
    EXPECT_FALSE(FennixManager::IsActive());
    ProfileHooks::IsEnableCheat = [] { return false; };
    Hold(3, 60);
    EXPECT_FALSE(FennixManager::IsActive());
    ProfileHooks::IsEnableCheat = [] { return true; };
    Hold(3, 36);
    EXPECT_TRUE(FennixManager::IsActive());
    PressBack();
    EXPECT_FALSE(FennixManager::IsActive());
}

TEST_F(PanelTest, ALineShowsWhatItsOwnerHasAndChangesItOnlyWhenItIsTouched)
{
    float speed = 850.4f;
    bool isOn = true;
    // Counts the calls that write the speed, the colour or the name. Showing the rows must make
    // none.
    int set = 0, number = 0;
    std::string name = "one";
    // The -1 places this tab before the fixture's empty one at 0, so the panel opens on it.
    const ListEntry tab(FennixManager::Tabs, -1, [&]
    {
        return PanelTab{"Own", [&]
        {
            return std::vector{
                PanelRow::Heading("Of all kinds"),
                PanelRow::Info([&] { return fmt::format("Speed {}\nin two lines", speed); }),
                PanelRow::Slider("Speed", {0, 100, 0.1f, "x{:.1f}"}, {[&] { return speed; }, [&](float to) { ++set, speed = to; }}),
                PanelRow::Switch("Lights", PanelValue<bool>::Of(isOn)),
                PanelRow::Choice("Colour", {"Red", "Green", "Blue"}, {[] { return 1; }, [&](int) { ++set; }}),
                PanelRow::Text("Name", {[&] { return name; }, [&](const std::string& to) { ++set, name = to; }}),
                PanelRow::Number("Add", [&](int value) { number = value; }).While([&] { return isOn; }),
                PanelRow::Buttons({{"First", [&] { speed = 3; }}, {"Second", [] {}}, {"Third", [] {}}}),
            };
        }};
    });
    FennixManager::OpenFennix();
    Step(3);
    // The slider can only stand at its end of 100. Had it written that back on opening, the
    // owner's 850.4 would be lost.
    EXPECT_EQ(speed, 850.4f) << "beyond the slider's end";
    EXPECT_EQ(set, 0);
    EXPECT_TRUE(Find<Toggle>("Lights").IsOn());
    Shoot("makers-panel");

    // 1.25 is 12.5 steps of 0.1 and goes to the even 12, which is 1.2. 1.36 is 13.6 steps, goes to
    // 14 and is shown as x1.4.
    Find<Slider>("Speed").SetValue(1.25f);
    EXPECT_FLOAT_EQ(speed, 1.2f) << "a half goes to the even step";
    Find<Slider>("Speed").SetValue(1.36f);
    // The readout follows in the next frame, and the search below goes by that text.
    Step();
    EXPECT_TRUE(Find<Slider>("x1.4").IsInteractable());

    Tap(Find<InputField>("Add").GetNode());
    Input::Type("-7");
    Step();
    Find<Button>("Add").Press();
    EXPECT_EQ(number, -7);
    Tap(Find<Toggle>("Lights").GetNode());
    EXPECT_FALSE(isOn);
    // The row is tied to the switch by While, so turning the lights off also closes its field.
    EXPECT_FALSE(Find<InputField>("Add").IsInteractable());
    // The fixture's tab is called "First" too, but it has no Button, so the search goes on to this
    // one.
    Find<Button>("First").Press();
    EXPECT_EQ(speed, 3);
    FennixManager::CloseFennix();
    FennixManager::OpenFennix();
    EXPECT_EQ(Find<InputField>("Add").Value(), "-7") << "as it was left";
    FennixManager::CloseFennix();
}

TEST_F(PanelTest, AFieldTakesOnlyNumbersThatAFileCanHold)
{
    float share = 0, chance = 0;
    int weight = 0;
    const ListEntry tab(FennixManager::Tabs, -1, [&]
    {
        return PanelTab{"Own", [&]
        {
            return std::vector{PanelRow::Value("Share", PanelValue<float>::Of(share)),
                               PanelRow::FreeSlider("Chance", {0, 1}, PanelValue<float>::Of(chance)),
                               PanelRow::FreeSlider("Weight", {0, 100}, PanelValue<int>::Of(weight))};
        }};
    });
    FennixManager::OpenFennix();
    Step(3);
    // Spaces around a number are ignored, and a typed number may exceed the slider's range: Chance
    // takes 250 although it slides from 0 to 1. Eleven nines fit a float but no int, so Weight
    // keeps its 2. Text that gives no finite float changes none of the three.
    const struct
    {
        const char* text;
        float number;
        int whole;
    } cases[] = {{" 250 ", 250, 250}, {"1.5", 1.5f, 2}, {"99999999999", 99999999999.f, 2}, {"nan", 2, 2}, {"-inf", 2, 2}, {"1e99", 2, 2}};
    for (const auto& [text, number, whole] : cases)
    {
        // Set again for each case, so that a refused text shows as an unchanged 2.
        share = chance = 2;
        weight = 2;
        for (const char* name : {"Share", "Chance", "Weight"})
        {
            InputField& field = Find<InputField>(name);
            field.Focus();
            field.SetValue(text);
            field.Unfocus();
        }
        EXPECT_EQ(std::tuple(share, chance, weight), std::tuple(number, number, whole)) << text;
    }
    // The slider drops the fraction for a whole number: 3.7 becomes 3.
    Find<Slider>("Weight").SetValue(3.7f);
    EXPECT_EQ(weight, 3);
    FennixManager::CloseFennix();
}

TEST_F(PanelTest, ANumberIsKeptAsItWasWritten)
{
    float chance = 0;
    const ListEntry tab(FennixManager::Tabs, -1, [&]
    { return PanelTab{"Own", [&] { return std::vector{PanelRow::FreeSlider("Chance", {0, 1, 0.01f}, PanelValue<float>::Of(chance))}; }}; });
    FennixManager::OpenFennix();
    Step(3);
    InputField& field = Find<InputField>("Chance");
    field.Focus();
    field.SetValue("0.125");
    field.Unfocus();
    // The step of 0.01 binds the slider but not the typed text; sliding to 0.333 below gives 0.33.
    EXPECT_EQ(chance, 0.125f);
    Step();
    // Leaving an untouched field must not write back. A value rounded to the step would no longer
    // be 0.125.
    field.Focus(); // who only looks changes nothing
    field.Unfocus();
    EXPECT_EQ(chance, 0.125f);
    Find<Slider>("Chance").SetValue(0.333f);
    EXPECT_FLOAT_EQ(chance, 0.33f);
    FennixManager::CloseFennix();
}

TEST_F(PanelTest, ItOpensAgainOnTheTabThatWasChosen)
{
    DebugTools::Entered(*desk);
    FennixManager::OpenFennix();
    // Tabs are toggles, and switching this one on makes it the tab that the panel remembers when
    // it is closed.
    Find<Toggle>("Cheat").SetOn(true);
    Step();
    FennixManager::CloseFennix();
    FennixManager::OpenFennix();
    Step();
    Find<Button>("Write it").Press();
    EXPECT_EQ(Done(), "write ");
    // Takes the desk off the screen's list before the fixture lets go of it.
    DebugTools::Left(*desk);
    FennixManager::CloseFennix();
}

}
