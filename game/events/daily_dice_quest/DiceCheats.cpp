/*
 * Gives testers two sets of controls: a section of the cheat panel, registered once through a
 * static ListEntry, and a few rows inside the event's popup. The rows hold functions instead of
 * finished texts, and these ask the event for its state when they are called. Changes to dice and
 * quests go through the event's own objects, while test throws go straight to the stage. Where
 * today's quests are used, CanProceed is asked first, because QuestOfToday throws when there is
 * none.
 */
#include "game/events/daily_dice_quest/DiceCheats.h"

#include "game/data/Define.h"
#include "game/events/daily_dice_quest/DailyDiceQuest.h"
#include "game/lobby/CheatElements.h"

namespace Custom::DailyDiceQuest
{

// Empty means that nobody has used the switch yet, and then Define::IsTesting decides. The choice
// is not saved, so it lasts until the program ends.
static std::optional<bool> canShowPopupCheatArea; // a tester sees it until he says otherwise
static bool CanShowPopupCheatArea() { return canShowPopupCheatArea.value_or(Define::IsTesting()); }

static constexpr std::string_view locked = "현재 언락 되지 않은 상태\nNot unlocked yet";
static bool CanProceed() { return TheEvent().CanProceedAnyQuest(); }

static std::string DescribeDice()
{
    const Dice& dice = TheEvent().Dices;
    // From tile 0, for example, the distance is 14 and the fewest throws are 2, and both numbers
    // go into the hint below.
    const int distance = TheEvent().Board.DistanceToChest(), fewest = Dice::GetMinDiceCountToGetToChestReward(distance);
    const std::string counts =
        fmt::format("Current Dice Count : <color=red>{0}</color>\nCurrent Dice Thrown Count : <color=red>{1}</color>\n", dice.MyDiceCount(),
                    dice.ThrownDiceCountInThisSeason());
    if (!CanProceed()) return counts + std::string(locked);
    return counts +
           fmt::format("입력한 만큼 현재 주사위 보유 개수도 함께 차감됩니다! 입력하신 수는 현재 주사위 보유 개수인 {0}개를 넘을 수 없고, "
                       "현재 보드 상에서 체스트 리워드까지 {1} 거리가 남았는데 이는 주사위를 최소 {2}번 굴려야 갈 수 있는 거리라서 총 던진 "
                       "갯수가 최소 {2})개는 던질 수 있도록 보정 돼요\n"
                       "What you enter is taken from your {0} dice. The chest is {1} squares away, and the {2} throws that it takes "
                       "at least are left to you.",
                       dice.MyDiceCount(), distance, fewest);
}

static std::string DescribeQuest(int order)
{
    if (!CanProceed()) return std::string(locked);
    const DailyDiceQuestQuest& quest = QuestOfToday(order);
    return fmt::format("{}\n{}/{}", Localized(quest.QuestDescriptionLocalizationKey(), quest.Goal()), quest.Progress(), quest.Goal());
}

static void AddProgress(int order, int count)
{
    // Negative input is dropped without a message.
    if (!CanProceed() || count < 0) return;
    QuestOfToday(order).ForceChangeProgress(count);
    // The event is told after the change, so that it finds the new progress.
    TheEvent().OnQuestProgressAdvanced();
}

static const ListEntry cheats(CheatElements::All, CheatGroup::DailyDiceQuest, []
{
    // Takes a reset method of the event and makes a button action of it. The method pointer is
    // captured by value, since the action is run after this function has returned.
    const auto does = [](void (DailyDiceQuestController::*reset)()) { return CheatElements::ThenShow([reset] { (TheEvent().*reset)(); }); };
    std::vector rows{PanelRow::Info(DescribeDice),
                     PanelRow::Number("Thrown dice",
                                      [](int count)
    {
        // A count below 0 would win the minimum in ForceSetDiceThrownCount and hand out dice, so
        // it is refused here.
        if (CanProceed() && count >= 0) TheEvent().Dices.ForceSetDiceThrownCount(count, TheEvent().Board.DistanceToChest());
    }),
                     PanelRow::Buttons({{"Reset the season", does(&DailyDiceQuestController::ForceReset)},
                                        {"Reset all", does(&DailyDiceQuestController::ForceResetAll)}}),
                     PanelRow::Switch("Tools in the popup", {CanShowPopupCheatArea, [](bool isOn) { canShowPopupCheatArea = isOn; }})};
    for (int i = 0; i < DailyDiceQuestController::TodayQuestsCount; ++i)
    {
        // The row's place is captured by value, because the loop variable is gone by the time the
        // row is used.
        rows.push_back(PanelRow::Info([i] { return DescribeQuest(i); }));
        // The goal is worked out before AddProgress can make its own check, so CanProceed has to
        // be asked here as well. The 0 only fills the place, as AddProgress then returns at once.
        rows.push_back(PanelRow::Buttons({{"Fill up", [i] { AddProgress(i, CanProceed() ? QuestOfToday(i).Goal() : 0); }}}));
        rows.push_back(PanelRow::Number("Add progress", [i](int count) { AddProgress(i, count); }));
    }
    return rows;
});

// ---- in the popup

static std::string DescribeThrows()
{
    const int thrown = TheEvent().Dices.ThrownDiceCountInThisSeason();
    // This tells whether the chest is allowed, from throws and claimed quests alone. How far away
    // the figure stands plays no part.
    const bool isInReach = Dice::HasQualifiedToGetChestReward(thrown, TheEvent().ClaimedQuestCount());
    return fmt::format("주사위 던진 횟수 {0} (dice thrown)\n{1}\n{2}", thrown,
                       isInReach
                           ? "체스트 리워드 밟을 수 있는 상태\n(퀘스트 3개 이상 완료, 주사위 15번 이상 던짐)\nThe chest can be reached"
                           : "체스트 리워드 밟을 수 없는 상태\nThe chest cannot be reached yet",
                       TheEvent().Dices.DescribePredeterminedResults());
}

void ShowPopupCheats(Node& area, DiceStage& stage)
{
    // Static, so that the rows can go on reading them after this function has returned, and the
    // choices hold when the popup is opened again.
    static bool describes = true, throws = false;
    // Set before the return, so that an area that was visible earlier is hidden too.
    area.SetActive(CanShowPopupCheatArea());
    if (!CanShowPopupCheatArea()) return;
    // The two digits are the two faces: 36 gives 36 / 10 = 3 and 36 % 10 = 6. The stage is
    // captured by reference here and below, so it has to live as long as the rows.
    const auto throwFaces = [&stage](int faces) { stage.Throw({faces / 10, faces % 10}).Start(); };
    const auto allowThrows = [&stage](bool isOn)
    {
        throws = isOn;
        if (isOn) stage.GetNode().SetActive(true);
        else stage.Hide(); // the dice would go on lying on the board
    };
    area.Get<Q7NModule::Fennix::PanelRows>()->Show({
        PanelRow::Switch("Description", PanelValue<bool>::Of(describes)),
        PanelRow::Info(DescribeThrows).ShownWhile([] { return describes; }),
        PanelRow::Switch("Test throws", {[] { return throws; }, allowThrows}),
        PanelRow::Number("Throw, as 36", throwFaces).ShownWhile([] { return throws; }),
    });
}

}
