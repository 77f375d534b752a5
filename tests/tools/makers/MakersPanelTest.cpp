/*
 * Works the testers' panel and checks what its controls do to the lobby, the wallet, the clock,
 * the solver and the records. The usual path is to reach the lobby, become a tester, open the
 * panel, turn on a tab, and press a control that is found by the text beside or inside it. The
 * order matters: a control can be found only while it is on the panel. The chosen group of cheats
 * lies in the main store, so tests pick a group by writing it there. The solver is also started
 * directly, with handlers that lose or damage levels on purpose.
 */
#include "engine/drawing/Quality.h"
#include "engine/input/Input.h"
#include "engine/interface/InputField.h"
#include "engine/store/Folders.h"
#include "game/app/Director.h"
#include "game/app/SwitchSceneManager.h"
#include "game/boosters/BoosterHelper.h"
#include "game/data/CheatData.h"
#include "game/data/Items.h"
#include "game/data/PlayerPrefsHelper.h"
#include "game/economy/daily_reward/DailyRewardMediator.h"
#include "game/events/challenge/ChallengeLevelHelper.h"
#include "game/events/common/LadderEvent.h"
#include "game/levels/CurrentGameData.h"
#include "game/levels/PlayerInfo.h"
#include "game/lobby/CheatElements.h"
#include "game/lobby/LevelPage.h"
#include "game/modes/match3d/editor/Match3DLevelEditorPage.h"
#include "game/play/PlayPage.h"
#include "platform/core/Profile.h"
#include "platform/store/Wallet.h"
#include "platform/time/ServerTime.h"
#include "sandbox/backend/Servers.h"
#include "sandbox/Command.h"
#include "tests/Await.h"
#include "tests/GameTest.h"
#include "tools/authoring/LevelSheet.h"
#include "tools/automation/TestRecords.h"
#include "tools/makers/ConsoleLogCheatView.h"
#include "tools/makers/FrameMonitor.h"
#include "tools/makers/SheetManager.h"
#include "tools/solver/SolverManager.h"
#include "ui_framework/makers/FennixManager.h"
#include "ui_framework/makers/GameSpeed.h"
#include "ui_framework/pools/Pool.h"
#include "ui_framework/spare/DevelopObject.h"

using namespace Engine;
using namespace Custom;
using Q7NModule::Fennix::FennixManager;
using Q7NModule::FennixConsoleLogExtension::ConsoleLogCheatView;
using Q7NModule::TimeUtility::ClientTime;

namespace
{

class MakersPanelTest : public GameTest
{
protected:
    MakersPanelTest() { PrepareCleared(20); }

    // Holds three fingers at x 100, 250 and 400 for 0.6 seconds, each under its own index, and
    // then lets go. This is the gesture that an ordinary player must be able to make without
    // seeing the panel.
    static void OpenPanel()
    {
        for (int i = 0; i < 3; ++i) Input::Press({100.f + 150 * float(i), 500}, i);
        Wait(0.6);
        for (int i = 0; i < 3; ++i) Input::Release({100.f + 150 * float(i), 500}, i);
        Step(3);
    }
    // Finds a control of type T by its text. A match without such a control nearby doesn't end the
    // search, so one word can serve several controls: "Earn" gives the field or the button,
    // depending on T. It throws when nothing fits, which a test uses to show that a button is
    // hidden.
    template <class T> static T& Control(std::string_view name) // on the line that says so
    {
        for (const Text* text : Find("FennixObject")->GetAllBelow<Text>())
            if (text->GetText() == name)
            {
                // A label stands beside its control, under the same parent.
                if (T* control = text->GetNode().Parent()->GetBelow<T>()) return *control;
                // Otherwise the text may be a caption inside the control, so the search goes
                // upwards.
                if (T* control = text->GetNode().GetAbove<T>()) return *control;
            }
        throw std::runtime_error(fmt::format("there is no {}", name));
    }
    // Focuses and leaves the field around the change, as a person who types would, so whatever
    // hangs on entering or leaving it happens too.
    static void Write(InputField& field, const std::string& text)
    {
        field.Focus();
        field.SetValue(text);
        field.Unfocus();
    }
    // Taps the place on the screen where the button is, so the tap arrives as a player's would.
    // Press below calls the button directly and needs no free line of sight, but a recorder of
    // taps would have nothing to leave out.
    static void PressWithFinger(std::string_view name) { TapAt(OnScreen(Control<Button>(name).GetNode())); }
    static void Press(std::string_view name)
    {
        Control<Button>(name).Press();
        Step(2);
    }
    // The reset buttons can't be found until this is on, so it has to come before a press on one
    // of them and again after the panel is reopened.
    static void ShowResets()
    {
        Control<Toggle>("Show the resets").SetOn(true);
        Step(2);
    }
};

TEST_F(MakersPanelTest, OnlyATesterHasIt)
{
    Play([]
    {
        WaitForLobby();
        const Ref<Node> forTesters = Node::Create("ForTesters");
        forTesters->Add<CheatObject>();
        OpenPanel();
        EXPECT_FALSE(IsShown("ForTesters"));
        EXPECT_FALSE(IsShown("FennixObject"));
        EXPECT_FALSE(IsShown("LevelPageCheat"));
        BecomeTester();
        Step(2);
        // Switched on by hand: for a tester it has to stay on, where CheatObject kept it hidden
        // before.
        forTesters->SetActive(true);
        OpenPanel();
        EXPECT_TRUE(IsShown("ForTesters"));
        EXPECT_TRUE(IsShown("FennixObject"));
        EXPECT_EQ(Control<DropDown>("Group").Selected(), 1) << "the common cheats";
        Shoot("makers-custom");
        // Groups are joined as bits. The store is written while the panel is open, and the list
        // must follow it within a step.
        Store::Main().SetInt("SELECTED_CUSTOM_CHEAT_GROUP", int(CheatGroup::Common) | int(CheatGroup::SafeArea));
        Step();
        EXPECT_EQ(Control<DropDown>("Group").Selected(), -1) << "two at once are none of the list";
        for (const char* tab : {"Log", "Time Utility", "Cheat", "Solver", "PlayRecord", "ZurIvore"})
        {
            Control<Toggle>(tab).SetOn(true);
            Step(5);
            Shoot(fmt::format("makers-{}", tab));
        }
    });
}

TEST_F(MakersPanelTest, TheSettingsHaveASwitchForTesters)
{
    Play([]
    {
        WaitForLobby();
        EXPECT_FALSE(bool(CheatData::UseTestLevelData));
        BecomeTester();
        EXPECT_TRUE(bool(CheatData::UseTestLevelData)) << "on until he turns it off";
        Tap("Settings");
        Tap("SettingPopup/TestLevels");
    });
    // A second run on the same saved data. A tester gets the switch turned on unless he has chosen
    // otherwise, so finding it off shows that his choice was kept.
    Play([]
    {
        WaitForLobby();
        BecomeTester();
        EXPECT_FALSE(bool(CheatData::UseTestLevelData));
        Tap("Settings");
        EXPECT_FALSE(WaitFor("SettingPopup/TestLevels").Get<Toggle>()->IsOn());
    });
}

/// Whatever a control does, no failure comes of it, and the panel can be opened again.
TEST_F(MakersPanelTest, EveryControlOfEveryGroupCanBeUsed)
{
    Play([]
    {
        WaitForLobby();
        BecomeTester();
        constexpr std::string_view group = "SELECTED_CUSTOM_CHEAT_GROUP";
        Store::Main().SetInt(group, int(CheatGroup::ShowAllGroup));
        FennixManager::OpenFennix();
        Step(3);
        ShowResets();
        Shoot("makers-all");
        EXPECT_EQ(CheatElements::All.Places().size(), 21u) << "each group but the two that stand for several";
        // Counted with the resets shown, as in each round below. The number stays fixed while the
        // controls themselves are looked up anew, because using one may rebuild or close the panel
        // and leave old pointers behind.
        const size_t count = Find("FennixObject")->FindBelow("View")->GetAllBelow<Engine::Control>().size();
        EXPECT_GT(count, 50u);
        for (size_t i = 0; i < count; ++i)
        {
            if (Store::Main().GetInt(group) != int(CheatGroup::ShowAllGroup)) // one that wipes the data forgets it
            {
                // Closed before the group is written back, so that the panel is opened afresh with
                // all groups and the index still means the same control.
                FennixManager::CloseFennix();
                Store::Main().SetInt(group, int(CheatGroup::ShowAllGroup));
            }
            FennixManager::OpenFennix();
            Step(2);
            ShowResets();
            const auto controls = Find("FennixObject")->FindBelow("View")->GetAllBelow<Engine::Control>();
            // A panel with fewer controls than at the start would make the index run past the end,
            // so the round stops here.
            ASSERT_LT(i, controls.size());
            // Buttons may read the fields beside them, so these get a number first.
            for (InputField* field : controls[i]->GetNode().Parent()->GetAllBelow<InputField>()) field->SetValue("2");
            if (auto* button = dynamic_cast<Button*>(controls[i])) button->Press();
            else if (auto* field = dynamic_cast<InputField*>(controls[i])) Write(*field, "2");
            else if (auto* choice = dynamic_cast<DropDown*>(controls[i]); choice && i > 0) // the first is the group
                choice->Select((choice->Selected() + 1) % int(choice->Options().size()));
            else if (auto* toggle = dynamic_cast<Toggle*>(controls[i])) toggle->SetOn(!toggle->IsOn());
            else if (auto* slider = dynamic_cast<Slider*>(controls[i])) slider->SetValue(slider->Value() + 1);
            Step(2);
        }
        FennixManager::CloseFennix();
        // The controls used above include settings, and this one is static and would last into the
        // next test.
        Quality::TargetFrameRate = 60;
    });
}

TEST_F(MakersPanelTest, TheLobbyShowsWhatACheatHasDone)
{
    Play([]
    {
        WaitForLobby();
        BecomeTester();
        Q7NModule::FennixConsoleLogExtension::ConsoleLogger::Activate(); // as for who was one at the start
        Step(2);
        // Kept to compare with the bar after the cheat, when the panel and the drawer are out of
        // the way.
        const std::string before = TextOf("TopBar/CoinBar");
        FennixManager::OpenFennix();
        Step(2);
        Control<Toggle>("Cheat").SetOn(true);
        Step(2);
        Press("Add 10000 Coins");
        Press("Show TimeTrack Log");
        Control<Toggle>("Log").SetOn(true);
        Step(2);
        // Typed in small letters while the line has capitals, so the search must not care about
        // case.
        Find("ConsoleLogCheatView/Word")->Get<InputField>()->SetValue("tracker_levelpage.onwillenter");
        Press("New");
        EXPECT_NE(TextOf("ConsoleLogDrawer").find("TimeTracker_LevelPage.OnWillEnter"), std::string::npos);
        Press("x");
        EXPECT_EQ(Find("ConsoleLogCheatView/Word")->Get<InputField>()->Value(), "");
        Step(2);
        EXPECT_TRUE(IsShown("ConsoleLogDrawer"));
        // The lines come from the pool, so emptying it with true takes away even those in use.
        Q7NModule::VQPool::Pool::ClearPool(true);
        Step();
        EXPECT_FALSE(IsShown("ConsoleLogDrawer")) << "the lines go too";
        FennixManager::TryGetFennixObject<ConsoleLogCheatView>()->ShowErrorLog();
        Step();
        EXPECT_TRUE(Find("ConsoleLogCheatView/Info")->Get<Toggle>()->IsOn()) << "errors alone";
        Control<Toggle>("Cheat").SetOn(true);
        Step(2);
        Press("Show Sent Log");
        Tap("CustomLogDrawer/Close");
        Wait(2);
        EXPECT_NE(TextOf("TopBar/CoinBar"), before);
        // Hands the text straight to the button's function, without the panel or its field. If no
        // button has the name, nothing happens and the checks that follow fail.
        const auto challenge = [](const std::string& typed)
        {
            for (const CheatElements::StripButton& button : CheatElements::Strip.Answers())
                if (button.name == "Challenge") button.click(typed);
        };
        challenge("");
        EXPECT_EQ(TextOf("MessageBoxAnim"), "Input ChallengeLevel Index on InputField");
        // 99 lies past the end and is taken as the last challenge: nine count as used up and the
        // tenth is offered.
        challenge("99");
        WaitFor("ChallengeLevelReadyPopup");
        EXPECT_EQ(ChallengeLevelHelper::Manager().ExhaustCount(), 9) << "the last one is still to come";
    });
}

TEST_F(MakersPanelTest, WhatIsTakenFromAnEventIsNoLongerShown)
{
    AllowEvents({"ZurIvore"});
    Play([]
    {
        Tap("ZurIvoreStartPopup/Play");
        Tap("ZurIvoreMainPopup/Close");
        WaitForLobby();
        BecomeTester();
        Store::Main().SetInt("SELECTED_CUSTOM_CHEAT_GROUP", int(CheatGroup::ZurIvore));
        auto& flight = SeasonEvent::Of<LadderEvent>("ZurIvore");
        // Each pair is what is typed and what must be shown after it: 0 + 8 = 8, then 8 - 5 = 3,
        // then 3 + 4 = 7.
        for (const auto& [typed, left] : {std::pair("8", 8), std::pair("-5", 3), std::pair("4", 7)})
        {
            // Only the last round leaves 7, so the season is settled just before it and the cheat
            // must still work afterwards.
            if (left == 7) flight.Season.Settle(); // testers fly again after the end
            FennixManager::OpenFennix();
            Step(2);
            Control<InputField>("Earn").SetValue(typed);
            Press("Earn");
            // Waits for the count the player sees, which may need time to catch up with the one
            // that was changed.
            WaitUntil([&] { return flight.ShownCount() == left; });
            WaitForLobby();
        }
    });
}

TEST_F(MakersPanelTest, WhatACheatOpensIsSeen)
{
    Play([]
    {
        // Opens the panel anew each time, because the cheat before has closed it. Whether it is
        // closed is asked right after the press, so the cheat itself must do it and not the popup
        // that comes later.
        const auto cheat = [](std::string_view name)
        {
            FennixManager::OpenFennix();
            Step(2);
            Control<Toggle>("Cheat").SetOn(true);
            Step(2);
            Press(name);
            EXPECT_FALSE(FennixManager::IsActive()) << "it lies over what " << name << " shows";
        };
        WaitForLobby();
        BecomeTester();
        cheat("Show the next background");
        cheat("Open the next level's popup");
        WaitFor("ReadyPopup");
        EnterLevel(21);
        // This cheat needs a level under way, so it waits until the player could move.
        WaitForTurn();
        cheat("Win the level");
        WaitFor("ClearPopup");
    });
}

/// Its levels are gone when they are to be played.
class WithLostLevels final : public SolverHandler
{
    Ref<PlayPageParam> GetLevel(int levelIndex) const override
    {
        // std::exchange gives true once and false from then on. The first call finds the level, so
        // the run can begin, and each later call gives null.
        return std::exchange(isThere, false) ? SolverHandler::GetLevel(levelIndex) : nullptr;
    }
    // Mutable because GetLevel is const but has to remember that it was called.
    mutable bool isThere = true;
};

TEST_F(MakersPanelTest, NothingOnItLeavesUnsavedWorkUnasked)
{
    Play([]
    {
        WaitForLobby();
        BecomeTester();
        SwitchSceneManager::SwitchPage(PageType::Match3DLevelEdit);
        WaitForPage();
        auto& editor = *Find("Match3DLevelEditorPage")->Get<Match3DLevelEditorPage>();
        // An edit that is not saved. Each question below comes up because of it, so nothing before
        // the last step may save or drop it.
        editor.Controller().Edited().seconds += 1;
        // Presses a button that would leave the editor, and waits for the question about unsaved
        // work instead of for the result.
        const auto press = [](std::string_view tab, std::string_view name)
        {
            FennixManager::OpenFennix();
            Step(2);
            Control<Toggle>(tab).SetOn(true);
            Step(2);
            Press(name);
            WaitFor("MessageBoxPopup");
            EXPECT_FALSE(FennixManager::IsActive()) << "it lies over the question";
        };
        press("Solver", "Solve");
        // Close gives no answer, so the run must not begin and the edit must remain. Cancel, used
        // further down, is an answer: go on without saving.
        Tap("MessageBoxPopup/Close"); // no answer
        Wait(1);
        EXPECT_FALSE(SolverManager::IsActive());
        EXPECT_TRUE(editor.Modified());

        // A level that does not exist is found out before the question, so it throws at once.
        EXPECT_THROW(SolverManager::StartSolver({.levels = "9999"}), std::invalid_argument);
        Step(2);
        EXPECT_FALSE(IsShown("MessageBoxPopup")) << "nobody is asked for a run that cannot begin";

        SolverManager::SetSolverHandler(New<WithLostLevels>());
        SolverManager::StartSolver({.levels = "3"});
        WaitFor("MessageBoxPopup");
        Tap("MessageBoxPopup/Cancel");
        Wait(1);
        // The run was allowed to begin but its level was gone by then, so it ends with a report
        // that names level 3.
        EXPECT_NE(TextOf("MessageBoxPopup/Message").find("Did not open, or did not end: level 3"), std::string::npos);
        Tap("MessageBoxPopup/Ok");
        Wait(1);
        // Asks to leave the page, as a change of page would. The failed run must have kept both
        // the editor and its edit, or no question would come.
        editor.Left().Start();
        WaitFor("MessageBoxPopup"); // he is still here, and so are his changes
        Tap("MessageBoxPopup/Close");
        Wait(1);
        press("Cheat", "Go To MainScene");
        Tap("MessageBoxPopup/Cancel");
        WaitForLobby();
    });
}

TEST_F(MakersPanelTest, TheRecorderLeavesThePanelOut)
{
    Play([]
    {
        WaitForLobby();
        BecomeTester();
        Store::Main().SetInt("SELECTED_CUSTOM_CHEAT_GROUP", int(CheatGroup::TestRecorder));
        // Two recordings in a row, each in its own numbered file. The second must hold the same
        // three steps, with none carried over from the first.
        for (const char* file : {"new1.json", "new2.json"})
        {
            OpenPanel();
            PressWithFinger("Start");
            Tap("TopBar/Settings");
            Tap("SettingPopup/Close");
            OpenPanel();
            // The panel's own buttons leave no click in the record. This one is kept as a step of
            // another kind, "Func StartSolver", so that playing the record can start the solver at
            // that point.
            PressWithFinger("StartSolver");
            PressWithFinger("End, and keep it");
            TestRecorder::TestRecord record;
            // Read straight after the tap, so the file must be complete once the recording has
            // ended.
            FromJson(record, ParseJson(ReadFile(Folders::Data() / "TestRecord" / file)));
            std::string steps;
            for (const TestRecorder::TestRecordStep& step : record.steps) steps += step.ToString() + ";";
            EXPECT_EQ(steps, "Click LevelPage/TopBar/Settings;Click Popup Parent/SettingPopup/Panel/Close;Func StartSolver;");
            FennixManager::CloseFennix();
            Step(2);
        }
    });
}

TEST_F(MakersPanelTest, TheFrameMonitorIsForTestersOnly)
{
    Play([]
    {
        WaitForLobby();
        // Both switches are on before he is a tester, and still the monitor must stay off.
        CustomFrameMonitorController::IsAlwaysActivate().set(true);
        CustomFrameMonitorController::SetActivation(true);
        EXPECT_FALSE(CustomFrameMonitorController::IsActive());
        BecomeTester();
        Step(2);
        EXPECT_TRUE(CustomFrameMonitorController::IsActive()) << "as at each start";
        CustomFrameMonitorController::SetActivation(false);
        // Becoming a tester turned the monitor on the first time because of the setting. Doing it
        // again must not undo what he chose in between.
        BecomeTester(); // the profile is asked for whenever the game comes back
        EXPECT_FALSE(CustomFrameMonitorController::IsActive()) << "who hides it has hidden it";
        CustomFrameMonitorController::SetActivation(true);
        // Takes the tester's rights away while the monitor is on, and it must go by itself.
        Vorteq::Profile::SetUserLv(0);
        Step(2);
        EXPECT_FALSE(CustomFrameMonitorController::IsActive());
    });
}

TEST(LevelQueries, EndWithTheLastLevel)
{
    using Levels = std::vector<int>;
    // An open range runs to the last level, the second argument.
    EXPECT_EQ(SolverManager::LevelList("250-", 252), Levels({250, 251, 252}));
    // Spaces are allowed, and what follows the second number of a range is ignored: 3-5-9 gives 3,
    // 4 and 5.
    EXPECT_EQ(SolverManager::LevelList("1, 3-5-9", 252), Levels({1, 3, 4, 5}));
    // A range that ends one before its start is merely empty, as 4 - 5 + 1 = 0. Empty parts and a
    // lone word add nothing either.
    EXPECT_EQ(SolverManager::LevelList("5-4,,x", 252), Levels());
    // The last level limits open ranges only. An end that is written out is kept, even past 252.
    EXPECT_EQ(SolverManager::LevelList("251-253", 252), Levels({251, 252, 253}));
    // 5-3 would hold 3 - 5 + 1 = -1 levels and the other range far too many, so both are refused,
    // and the valid 1 before the first does not save the list.
    for (const char* wrong : {"1,5-3", "1-2000000000"}) EXPECT_THROW(SolverManager::LevelList(wrong, 252), std::out_of_range);
    // Unlike a lone word, a word on either side of a range is an error.
    for (const char* wrong : {"1-x", "x-5"}) EXPECT_THROW(SolverManager::LevelList(wrong, 252), std::invalid_argument);
}

TEST_F(MakersPanelTest, APlayRecordHasALineForEachLevelThatIsPlayedToItsEnd)
{
    Play([]
    {
        WaitForLobby();
        BecomeTester();
        FennixManager::OpenFennix();
        Step(2);
        Control<Toggle>("PlayRecord").SetOn(true);
        Step(2);
        Write(Control<InputField>("Sheet"), "played");
        Press("Start");
        // The recorder goes on without the panel, which would otherwise lie over the level.
        FennixManager::CloseFennix();

        EnterLevel(12);
        WaitForTurn();
        for (const std::string_view item : {ItemId::Hammer, ItemId::ContinueTicket}) Q7NPlatform::Store::Wallet::Gain(item, 2, "");
        // A ticket is used up as well, but the row for this level must name the two hammers alone.
        Q7NPlatform::Store::Wallet::Use(ItemId::ContinueTicket, 1, "");
        for (int i = 0; i < 2; ++i) BoosterHelper::ConsumeBoosterItem(ItemId::Hammer);
        WinLevel();
        Tap("ClearPopup/Close");
        WaitForLobby();

        const Ref<PlayPageParam> trial = PlayPageParam::OfLevel(5);
        // Marks the level as opened from the editor. It gets a row like any other, with no items.
        trial->fromEdit = true;
        SwitchSceneManager::SwitchPage<PlayPage>(trial);
        // Level 12 was the current one until now, so the wait asks for this very parameter object
        // and for the end of loading before it wins.
        WaitUntil([&] { return CurrentGameData::Level().param == trial && !SwitchSceneManager::OnLoading; });
        WinLevel();
        Wait(5);

        const auto rows = New<Q7NModule::GoogleSpreadSheet::GoogleSheetManager>(PlayRecordHander::SheetId())->GetDataRange("played");
        WaitUntil([&] { return rows.IsDone(); });
        std::string levels;
        const auto recorded = Await(rows);
        // Counted from 0, column 1 holds the level and column 11 the items used. The first row is
        // the sheet's heading, so it comes first in the text.
        for (const auto& row : *recorded) levels += row.at(1) + " " + row.at(11) + ";";
        EXPECT_EQ(levels, "레벨번호 사용한 아이템;12 hammer:2;5 ;");
    });
}

TEST_F(MakersPanelTest, ADaysJumpBringsTheNextDailyReward)
{
    OweDailyRewards();
    Play([]
    {
        WaitForPage();
        BecomeTester();
        // Today's reward is taken first, so only a new day can make one due again.
        DailyRewardMediator::GiveTodayRewards();
        EXPECT_TRUE(DailyRewardMediator::IsTodayReceived());
        FennixManager::OpenFennix();
        Step(2);
        Control<Toggle>("Time Utility").SetOn(true);
        Step(2);
        std::string heard;
        const Ref<Object> listener = New<Object>();
        ClientTime::OnChangeTime.Add(*listener, [&] { heard += "jump;"; });
        ClientTime::OnResetTime.Add(*listener, [&] { heard += "reset;"; });
        Press("+ 1 day");
        EXPECT_EQ(ClientTime::JumpSec(), 86400);
        EXPECT_FALSE(DailyRewardMediator::IsTodayReceived());
        Press("Reset");
        EXPECT_EQ(ClientTime::JumpSec(), 0);
        Control<InputField>("Minutes to jump").SetValue("2000000000");
        // The same label has a field and a button, told apart by the type asked for. 2,000,000,000
        // minutes are 120,000,000,000 seconds, more than an int holds, so the jump must stop at
        // the largest int and not wrap round.
        Control<Button>("Minutes to jump").Press();
        EXPECT_EQ(ClientTime::JumpSec(), std::numeric_limits<int>::max()) << "as far as it goes";
        Press("Reset");
        // Back on the real date, the reward taken at the start counts again.
        EXPECT_TRUE(DailyRewardMediator::IsTodayReceived());
        // Two jumps and two resets, each heard once, by its own event alone.
        EXPECT_EQ(heard, "jump;reset;jump;reset;");
    });
}

TEST_F(MakersPanelTest, AJumpCountsFromTheStartOn)
{
    // Sets the jump before the game starts, so it must already hold when the start-up code first
    // asks for the date.
    Prepare([]
    {
        BecomeTester();
        ClientTime::SetJumpSec(86400);
    });
    PlayAndKill([]
    {
        WaitUntil([] { return Director::IsDirectorInitialized; });
        EXPECT_EQ(PlayerPrefsHelper::Today(), DateTime::Now().Date().AddDays(1)) << "the events have looked at the date";
    });
}

TEST_F(MakersPanelTest, ResettingEverythingIsFelt)
{
    Play([]
    {
        WaitForLobby();
        BecomeTester();
        FennixManager::OpenFennix();
        Step(2);
        // The button can't be found while the resets are hidden, so Control throws and nothing is
        // wiped.
        EXPECT_THROW(Press("Reset everything"), std::runtime_error) << "nobody comes upon it by chance";
        ShowResets();
        Press("Reset everything");
        EXPECT_FALSE(FennixManager::IsActive());
        // A new player's coins and no cleared level, which shows that the wallet and the progress
        // were both put back without a restart.
        EXPECT_EQ(Q7NPlatform::Store::Wallet::GetItemCount("coin"), 1000);
        EXPECT_EQ(PlayerInfo::HighestClearedLevelIndex(), 0);
        WaitForLobby();
        Shoot("makers-lobby");
    });
}

TEST_F(MakersPanelTest, TheSolverPlaysEachLevelAndGoesOnAfterOneThatIsMissing)
{
    Play([]
    {
        WaitForLobby();
        BecomeTester();
        std::string ends;
        // The callback gets one record for each try: 3 levels played 2 times make 6. Level 999
        // does not exist, yet both its tries are reported as CANCEL and the run goes on to level
        // 2. Three times the moves help the solver to win.
        const Task<> run =
            SolverManager::StartSolver({.levels = "1,999,2", .playCount = 2, .allowedMoveMultiplier = 3}, [&](const SolverRecord& record)
        { ends += fmt::format("{}/{} {};", record.LevelIndex, record.TryNumber, NameOf(record.EndResult)); });
        GameSpeed::Set(10);
        WaitUntil([&] { return run.IsDone(); });
        EXPECT_EQ(ends, "1/1 WIN;1/2 WIN;999/1 CANCEL;999/2 CANCEL;2/1 WIN;2/2 WIN;");
        // The counters keep their last values after the run: level 2, second play, three levels in
        // all.
        EXPECT_EQ(std::tuple(SolverManager::CurrentLevelIndex(), SolverManager::CurrentPlayCount(), SolverManager::TotalLevelCount()),
                  std::tuple(2, 2, 3));

        ends.clear();
        SolverManager::StartSolver({.levels = "1-3"}, [&](const SolverRecord&) { ends += "late;"; }).Start();
        // Long enough for the run to begin but not to finish a level. The wait after the stop
        // gives a late report time to show itself.
        Step(30);
        SolverManager::StopSolver();
        Wait(20);
        EXPECT_EQ(ends, "") << "a run that was stopped reports nothing";
    });
}

TEST_F(MakersPanelTest, WhoStopsTheSolverIsBackInTheLobbyWithTheOrdinaryOne)
{
    Play([]
    {
        WaitForLobby();
        SolverManager::SetSolverHandler(New<SmartSolverHandler>());
        SolverManager::StartSolver({.levels = "3", .allowedMoveMultiplier = 2.7f});
        // The flag alone is not enough, since the level's controller may come later.
        WaitUntil([] { return CurrentGameData::IsProcessingSolver && CurrentGameData::PlayController(); });
        const Ptr<PlayGameController> controller = CurrentGameData::PlayController();
        WaitUntil([&] { return controller->AllowedMove() > controller->InitialAllowedMove(); });
        // A multiplier of 2.7 may at most double the moves: 20 could become 40 but not 54.
        EXPECT_LE(controller->AllowedMove(), 2 * controller->InitialAllowedMove());
        SolverManager::StopSolver();
        WaitForLobby();
        EXPECT_FALSE(CurrentGameData::IsProcessingSolver);
        // Stopping also drops the handler that was set for this run.
        EXPECT_EQ(SolverManager::Handler()->Name(), "LegacySolver");

        SolverManager::SetSolverHandler(nullptr); // as before the lobby
        SolverManager::StartSolver({.levels = "1-"});
        WaitFor("SheetPositive"); // "Require ISolverHandler"
    });
}

// Cuts the data of level 1 in half, so the level is found but cannot be opened. Others pass
// through unchanged.
class WithADamagedLevel final : public SolverHandler
{
    Ref<PlayPageParam> GetLevel(int levelIndex) const override
    {
        const Ref<PlayPageParam> level = SolverHandler::GetLevel(levelIndex);
        if (levelIndex == 1) level->levelBytes->resize(level->levelBytes->size() / 2);
        return level;
    }
};

TEST_F(MakersPanelTest, ADamagedLevelCostsARunOneResult)
{
    // Named before the game runs, because the failure is reported during play and is meant to
    // happen.
    const ExpectedFailure expected("level 1 has no board");
    Play([]
    {
        WaitForLobby();
        SolverManager::SetSolverHandler(New<WithADamagedLevel>());
        std::string ends;
        // Real time is measured, since the game's own clock is sped up tenfold below.
        double last = Frame.RealTime, cancelling = 0;
        // The damaged level stands before and after a good one, so it must spoil neither the start
        // of the run nor what follows a win.
        const Task<> run = SolverManager::StartSolver({.levels = "1,2,1", .allowedMoveMultiplier = 3}, [&](const SolverRecord& record)
        {
            ends += NameOf(record.EndResult) + ";";
            // Stores the present time and gives back the one before, so each result is timed from
            // the last: results at 3 and 10 seconds give 7 for the second.
            const double took = Frame.RealTime - std::exchange(last, Frame.RealTime);
            // Keeps the slowest cancelled try; the time a win takes doesn't matter here.
            if (record.EndResult == SolverEnd::CANCEL) cancelling = std::max(cancelling, took);
        });
        GameSpeed::Set(10);
        WaitUntil([&] { return run.IsDone(); });
        EXPECT_EQ(ends, "CANCEL;WIN;CANCEL;");
        EXPECT_LT(cancelling, 5) << "nobody waits for a level that is known not to open";
    });
}

}
