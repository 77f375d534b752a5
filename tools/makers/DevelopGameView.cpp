/*
 * Lays a tester's view over the running level, with live figures and buttons that act on the
 * board. When a level starts, ShowFor replaces the previous view with one bound to the new
 * controller. Whether it is visible is static and so carries over from level to level; a hidden
 * view still exists but skips its figures. Each update first checks that the controller is alive
 * and testing is on, and otherwise the view destroys itself.
 */
#include "tools/makers/DevelopGameView.h"

#include "engine/core/Random.h"
#include "engine/drawing/Fades.h"
#include "engine/scene/Template.h"
#include "game/analytics/NamedFailure.h"
#include "game/boosters/BoosterHelper.h"
#include "game/data/Define.h"
#include "game/levels/LevelDownloadHelper.h"
#include "game/levels/LevelRecords.h"
#include "game/levels/PlayerInfo.h"
#include "game/play/PlayPage.h"
#include "game/rules/cascading/DynamicCascadingHelper.h"
#include "platform/datasets/DataSetManager.h"
#include "tools/makers/SmallMarshSpawner.h"
#include "ui_framework/makers/CheatManager.h"
#include "ui_framework/makers/FennixManager.h"
#include "ui_framework/makers/HotKeys.h"

#include <fmt/ranges.h>

namespace Custom
{

using Q7NModule::DataSetManager::DataSetManager, Q7NModule::HotKeyView::HotKeyHelper;
using Q7NModule::Fennix::CheatManager, Q7NModule::Fennix::FennixManager;

REGISTER(DevelopGameView, {"HotKey", "OnClickShow", "LeftAlt+S: 디버그뷰 열기/닫기 / the level's figures"})

static const ListEntry showsTheFigures(LevelRecords::Started, 950, [](const PlayPageParam& param, PlayGameController& controller)
{
    // Null for any other kind of controller, and then the level gets no view.
    auto* const played = dynamic_cast<CustomPlayGameController*>(&controller);
    if (played && Define::IsTesting()) DevelopGameView::ShowFor(*played);
});

/// For phones, which have no keys.
static const ListEntry opensTheFigures(CheatManager::Beside, 32, CheatManager::On<PlayPage>({"Show Figures", DevelopGameView::ShowOrHide}));

void DevelopGameView::ShowOrHide()
{
    FennixManager::CloseFennix();
    // Weak, so without a view at hand the call does nothing.
    if (shown) shown->OnClickShow();
}

void DevelopGameView::ShowFor(CustomPlayGameController& controller)
{
    // Keeps to one view at a time; the old one is bound to the controller of an earlier level.
    if (shown) shown->GetNode().Destroy();
    shown = Template::Named("DevelopGameView")->Make()->Get<DevelopGameView>();
    // Has to come before the first update, which destroys a view that has no controller.
    shown->Initialize(controller);
}

void DevelopGameView::Initialize(CustomPlayGameController& played)
{
    controller = &played;
    narrownessCalculator = New<NarrownessCalculator>(played);
    startTime = Frame.Time;
    // PlayFigures subtracts this: a level resumed after 3 shuffles starts at 0, and its next
    // shuffle shows 1.
    shufflesBefore = played.ShuffleCount();
    opacity->SetAlpha(isOn ? 1 : 0);
    // A view that is only transparent would still catch touches meant for the board.
    opacity->SetTouchable(isOn);
    ShowBoosterName();

    // The chance starts at 0.1 and grows by 0.05 with each level that misses, up to 0.5, which
    // takes eight misses. An appearance sets it to 0, so the next level has none and the one after
    // it 0.05.
    const bool appears = Random::Value() < urfAppearProbability;
    skill->SetActive(appears);
    urfAppearProbability = appears ? 0 : std::min(urfAppearProbability + 0.05f, 0.5f);
}

void DevelopGameView::OnEnabled() { HotKeyHelper::AddKeyBindings(*this); }
void DevelopGameView::OnDisabled() { HotKeyHelper::RemoveKeyBindings(*this); }

void DevelopGameView::OnClickShow()
{
    isOn = !isOn;
    // An earlier fade that is still running would pull the opacity the other way.
    Tweens::KillTarget(*opacity);
    // Touch changes only once the fade is complete, so a view that fades out can be touched until
    // then.
    FadeTo(*opacity, isOn ? 1 : 0, 0.5f).OnComplete([this] { opacity->SetTouchable(isOn); });
}

void DevelopGameView::ShowBoosterName()
{
    const std::string name = NameOf(BoardTricks::Boosters[boosterIndex]);
    // Cuts the name at its last underscore, so A_B_C gives A_B. Without one, rfind returns npos
    // and the whole name stays.
    boosterText->SetText(name.substr(0, name.rfind('_')));
}

void DevelopGameView::OnClickBooster()
{
    // Wraps round to the first kind after the last.
    boosterIndex = (boosterIndex + 1) % std::size(BoardTricks::Boosters);
    ShowBoosterName();
}

void DevelopGameView::CreateBooster() { BoardTricks::CreateBoosterCheat(*controller, BoardTricks::Boosters[boosterIndex]); }

void DevelopGameView::ShowTargets(BoardTricks::Load load)
{
    NameFailure("PlayPage.ShowTop5TargetInternal : ", [&] { BoardTricks::ShowTop5Targets(*controller, load); });
}

void DevelopGameView::TimeFlyers()
{
    auto& strategy = controller->Initializer().FlyAwayPieceAttackStrategy();
    // Only a strategy with the dynamic interface can be tested; with any other the button does
    // nothing.
    if (const auto dynamic = dynamic_cast<IDynamicFlyawayAttackStrategy*>(&strategy))
        BoardTricks::TestFlyawayStrategy(*controller, *dynamic);
}

void DevelopGameView::ShowEasterEgg()
{
    if (auto* spawner = GetNode().Get<SmallMarshSpawner>()) spawner->UltraRapidFire(skill);
}

void DevelopGameView::OnUpdate()
{
    // The controller is held weakly, so the end of its level empties it and takes the view along.
    if (!controller || !Define::IsTesting()) return GetNode().Destroy();
    // Nothing is measured or written while fully hidden, but a fading view keeps its figures
    // current.
    if (opacity->Alpha() <= 0) return;
    // Starts at 0, so the first visible update measures at once; the updates in between reuse the
    // stored text.
    if (Frame.Time >= nextMeasure)
    {
        nextMeasure = Frame.Time + 1;
        narrowness = fmt::format("{:.2f}% ({:.1f}/{:.1f})", narrownessCalculator->CalculateRemainMissionRate(),
                                 narrownessCalculator->CalculateCurrentScore(), narrownessCalculator->InitialMissionScore());
    }
    play->SetText(PlayFigures());
    board->SetText(BoardFigures());
}

// Three letters of each type's name with its count, so a type named Rocket that was used twice
// reads Roc:2.
std::string DevelopGameView::Uses() const
{
    std::vector<std::string> uses;
    for (const BoosterType type : BoosterHelper::GetAllPlayBoosterTypes)
        uses.push_back(fmt::format("{}:{}", NameOf(type).substr(0, 3), controller->TimesUsed(type)));
    return fmt::format("{}", fmt::join(uses, " | "));
}

std::string DevelopGameView::PlayFigures() const
{
    const std::string chosen = DataSetManager::GetPostfix(), used = LevelDownloadHelper::GetCurrentLevelPostfix();
    std::string text = "DataSet: " + chosen;
    // The level may have been loaded from another data set than the chosen one; the second name
    // appears only when they differ.
    if (chosen != used) text += " (-> using " + used + ")";
    text += fmt::format("\nLv.{0}", CurrentGameData::LevelIndex());
    text += fmt::format("\nMoveCount: {} / {}", controller->UsedMove(), controller->AllowedMove());
    text += fmt::format("\nShuffleCount: {}", controller->ShuffleCount() - shufflesBefore);
    text += fmt::format("\nPlayTime: {:.0f}", Frame.Time - startTime);
    text += fmt::format("\n컨티뉴 없이 연승: {0} (wins in a row)", PlayerInfo::WinStreakWithoutContinue());
    text += fmt::format("\n{0} ({1})", NameOf(controller->GetCurrentStateIndex()), controller->CurrentStates().size());
    return text;
}

std::string DevelopGameView::BoardFigures() const
{
    std::string text = "Use: " + Uses();
    text += fmt::format("\nDifficulty: {}", controller->CurrentDynamicDifficulty().Value());
    text += "\nNarrowness: " + narrowness;
    // The rate is asked for only once the controller has started; before that the line reads null.
    text += controller->IsStarted() ? fmt::format("\nCascading: {0}%", DynamicCascadingHelper::GetCascadingRate(controller.IfAlive()))
                                    : "\nCascading: null";
    text += "\n캐스캐이딩 방식:\n" + DynamicCascadingHelper::GetCalculatorName() + " (which lets it cascade)";
    return text;
}

}
