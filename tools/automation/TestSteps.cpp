/*
 * Supplies the steps that a recorded test calls by name, and a command that blocks the main
 * thread. Static entries put each function into one shared table as the program starts, so a step
 * is found by its text alone. Each step looks up the popup, page or controller when it runs, and
 * reports Fail if that is absent.
 */
#include "tools/automation/TestSteps.h"

#include "engine/core/Calendar.h"
#include "engine/core/Patience.h"
#include "engine/core/TimeScale.h"
#include "engine/interface/InputField.h"
#include "game/levels/CurrentGameData.h"
#include "game/play/PlayPage.h"
#include "game/ui/PopupUtility.h"
#include "tools/solver/SolverManager.h"
#include "ui_framework/pages/PageManager.h"

namespace TestRecorder
{

using namespace Custom;

REGISTER(CommonTestHelper, {"Driver", "StartSolver", "현재 플레이페이지에서 솔버 시작. 클리어 실패시 Fail을 반환합니다."})

static const ListEntry startSolver(CommonTestHelper::Steps, "StartSolver", CommonTestHelper::StartSolver);

// Steps is an inline variable defined in the header, so it is constructed before the entries here
// add themselves to it.
static const ListEntry loseLevel(CommonTestHelper::Steps, "LoseLevel", CommonTestHelper::LoseLevel);

static const ListEntry writeName(CommonTestHelper::Steps, "WriteName", CommonTestHelper::WriteName);

Task<StepReport> CommonTestHelper::WriteName()
{
    const auto popup = PopupUtility::CurrentPopup();
    InputField* const field = popup ? popup->GetNode().GetBelow<InputField>() : nullptr;
    if (!field) co_return StepReport{StepResult::Fail, "There is nowhere to write"};
    field->SetValue("Ann");
    co_return StepReport{StepResult::Pass, "Ann"};
}

Task<StepReport> CommonTestHelper::LoseLevel()
{
    // The cast gives null both for no page and for a page of another kind, so one test covers
    // both.
    const auto page = dynamic_cast<PlayPage*>(Q7NModule::Thimbrel::PageManager::CurrentPage().Get());
    if (!page) co_return StepReport{StepResult::Fail, "No level is played"};
    page->FailGame();
    co_return StepReport{StepResult::Pass, ""};
}

Task<StepReport> CommonTestHelper::StartSolver()
{
    const Ptr<PlayGameController> controller = CurrentGameData::PlayController();
    if (!CurrentGameData::PlaySceneHandler || !controller) co_return StepReport{StepResult::Fail, "PlayPage가 아니라서 실행되지 않습니다."};
    // Lives until the coroutine ends, so it spans the solver's run and the wait after it.
    const TimeScale hurry(10);
    // Read before the first co_await, as another level may be current by the time the message is
    // built.
    const int level = CurrentGameData::LevelIndex();
    controller->SetAllowedMove(controller->AllowedMove() * 3);
    const SolverRecord record = co_await New<SolverHandler>()->PlayOn({}, true).OrThrow();
    constexpr double bonusTime = 60;
    co_await AtMost(bonusTime, [] { return PopupUtility::CurrentPopup() || !CurrentGameData::PlaySceneHandler; });
    if (record.EndResult != SolverEnd::WIN) co_return StepReport{StepResult::Fail, "레벨 클리어에 실패했습니다."};
    co_return StepReport{StepResult::Pass, fmt::format("Level {} Cleared!", level)};
}

}

REGISTER(ANRLoggerTester, {"HotKey", "Launch", "LeftShift+F1: 메인스레드 지연테스트 시작 / freeze the game, to test the watchdog"})

void ANRLoggerTester::Launch()
{
    // Spins instead of sleeping or yielding: begun at 100, it lets go of the thread at 105.
    for (const double begun = Engine::Monotonic::MachineSeconds(); Engine::Monotonic::MachineSeconds() < begun + DelayInSeconds;)
    {}
}
