#include "engine/drawing/Quality.h"
#include "engine/input/Input.h"
#include "engine/interface/InputField.h"
#include "game/data/CheatData.h"
#include "game/economy/daily_reward/DailyRewardMediator.h"
#include "game/levels/PlayerInfo.h"
#include "game/lobby/CheatElements.h"
#include "game/lobby/LevelPage.h"
#include "platform/core/Profile.h"
#include "platform/store/Wallet.h"
#include "platform/time/ServerTime.h"
#include "sandbox/backend/Servers.h"
#include "tests/GameTest.h"
#include "tools/solver/SolverManager.h"
#include "ui_framework/makers/DevelopObject.h"
#include "ui_framework/makers/FennixManager.h"
#include "ui_framework/makers/GameSpeed.h"

using namespace Engine;
using namespace Custom;
using Q7NModule::Fennix::FennixManager;
using Q7NModule::TimeUtility::ClientTime;

namespace
{

class MakersPanelTest : public GameTest
{
protected:
    MakersPanelTest() { PrepareCleared(20); }

    static void BecomeTester() { Vorteq::Profile::SetUserLv(Vorteq::Profile::ENABLE_CHEAT | Vorteq::Profile::UserLv()); }
    static void OpenPanel()
    {
        for (int i = 0; i < 3; ++i) Input::Press({100.f + 150 * float(i), 500}, i);
        Wait(0.6);
        for (int i = 0; i < 3; ++i) Input::Release({100.f + 150 * float(i), 500}, i);
        Step(3);
    }
    template <class T> static T& Control(std::string_view name) // on the line that says so
    {
        for (const Text* text : Find("FennixObject")->GetAllBelow<Text>())
            if (text->GetText() == name)
            {
                if (T* control = text->GetNode().Parent()->GetBelow<T>()) return *control;
                if (T* control = text->GetNode().GetAbove<T>()) return *control;
            }
        throw std::runtime_error(fmt::format("there is no {}", name));
    }
    static void Press(std::string_view name)
    {
        Control<Button>(name).Press();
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
        forTesters->SetActive(true);
        OpenPanel();
        EXPECT_TRUE(IsShown("ForTesters"));
        EXPECT_TRUE(IsShown("FennixObject"));
        EXPECT_EQ(Control<DropDown>("Group").Selected(), 1) << "the common cheats";
        Shoot("makers-custom");
        for (const char* tab : {"Log", "Time Utility", "Cheat", "Solver", "PlayRecord"})
        {
            Control<Toggle>(tab).SetOn(true);
            Step(5);
            Shoot(fmt::format("makers-{}", tab));
        }
    });
}

/// Whatever a control does, no failure comes of it, and the panel can be opened again.
TEST_F(MakersPanelTest, EveryControlOfEveryGroupCanBeUsed)
{
    Play([]
    {
        WaitForLobby();
        BecomeTester();
        Store::Main().SetInt("SELECTED_CUSTOM_CHEAT_GROUP", int(CheatGroup::ShowAllGroup));
        FennixManager::OpenFennix();
        Step(3);
        Shoot("makers-all");
        EXPECT_EQ(CheatElements::All.Places().size(), 22u) << "each group but the two that stand for several";
        const size_t count = Find("FennixObject")->FindBelow("View")->GetAllBelow<Engine::Control>().size();
        EXPECT_GT(count, 50u);
        for (size_t i = 0; i < count; ++i)
        {
            FennixManager::OpenFennix();
            Step(2);
            const auto controls = Find("FennixObject")->FindBelow("View")->GetAllBelow<Engine::Control>();
            if (i >= controls.size()) break;
            if (auto* button = dynamic_cast<Button*>(controls[i])) button->Press();
            else if (auto* toggle = dynamic_cast<Toggle*>(controls[i])) toggle->SetOn(!toggle->IsOn());
            else if (auto* slider = dynamic_cast<Slider*>(controls[i])) slider->SetValue(slider->Value() + 1);
            Step(2);
        }
        FennixManager::CloseFennix();
        Quality::TargetFrameRate = 60;
    });
}

TEST_F(MakersPanelTest, ADaysJumpBringsTheNextDailyReward)
{
    OweDailyRewards();
    Play([]
    {
        WaitForPage();
        BecomeTester();
        DailyRewardMediator::GiveTodayRewards();
        EXPECT_TRUE(DailyRewardMediator::IsTodayReceived());
        FennixManager::OpenFennix();
        Step(2);
        Control<Toggle>("Time Utility").SetOn(true);
        Step(2);
        Press("+ 1 day");
        EXPECT_EQ(ClientTime::JumpSec(), 86400);
        EXPECT_FALSE(DailyRewardMediator::IsTodayReceived());
        Press("Reset");
        EXPECT_TRUE(DailyRewardMediator::IsTodayReceived());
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
        Press("Reset everything");
        EXPECT_FALSE(FennixManager::IsActive());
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
        const Task<> run =
            SolverManager::StartSolver({.levels = "1,999,2", .playCount = 2, .allowedMoveMultiplier = 3}, [&](const SolverRecord& record)
        { ends += fmt::format("{}/{} {};", record.LevelIndex, record.TryNumber, NameOf(record.EndResult)); });
        GameSpeed::Set(10);
        WaitUntil([&] { return run.IsDone(); });
        EXPECT_EQ(ends, "1/1 WIN;1/2 WIN;999/1 CANCEL;999/2 CANCEL;2/1 WIN;2/2 WIN;");

        ends.clear();
        SolverManager::StartSolver({.levels = "1-3"}, [&](const SolverRecord&) { ends += "late;"; }).Start();
        Step(30);
        SolverManager::StopSolver();
        Wait(20);
        EXPECT_EQ(ends, "") << "a run that was stopped reports nothing";
    });
}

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
    const ExpectedFailure expected("level 1 has no board");
    Play([]
    {
        WaitForLobby();
        SolverManager::SetSolverHandler(New<WithADamagedLevel>());
        std::string ends;
        const Task<> run = SolverManager::StartSolver({.levels = "1,2", .allowedMoveMultiplier = 3},
                                                      [&](const SolverRecord& record) { ends += NameOf(record.EndResult) + ";"; });
        GameSpeed::Set(10);
        WaitUntil([&] { return run.IsDone(); });
        EXPECT_EQ(ends, "CANCEL;WIN;");
    });
}

}
