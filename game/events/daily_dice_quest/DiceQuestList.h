#pragma once

#include "engine/animation/Animation.h"
#include "engine/interface/ScrollView.h"
#include "game/Prelude.h"
#include "game/ui/GaugeWithText.h"

namespace Custom::DailyDiceQuest
{

/// One quest of the day on its card.
class DiceQuestItem : public Component
{
    DESCRIBE(DiceQuestItem, Component, scaleRoot, icon, description, gauge, reward, rewardCount, animator)

public:
    void InitView(int questOrder);
    void SetPos(float x) { GetNode().SetAnchoredPosition({x, 0, 0}); }
    float Width() const { return GetNode().Size().x; }

    Task<> AnimProgress(int questOrder);
    Task<> AnimCheck();
    Task<> AnimScaleDown();
    Task<> AnimScaleUp();

private:
    Weak<Node> scaleRoot, reward;
    Weak<Image> icon;
    Weak<Text> description, rewardCount;
    Weak<GaugeWithText> gauge;
    Animator animator{"idle", "checkIdle", "check"};
};

/// The day's quests in a row: the furthest first, and those that were claimed last.
class DiceQuestList : public Component
{
    DESCRIBE(DiceQuestList, Component, scroll, window, padding, space)

public:
    void Initialize();
    void SetPositionOrderIndexListBySort();

    Task<> AnimProgressQuestItems(); // from what the player has seen to what he has reached
    Task<> AnimIfCompleteQuestItems(); // claims what is done, one after another

    ScrollView& Scroll() const { return *scroll; }

private:
    bool IsSorted() const; // developers hear of it when not
    float GetQuestItemPosX(int questOrder) const;

    Weak<ScrollView> scroll;
    Weak<Node> window; // where there is room, the row shows all of them
    float padding = 24, space = 14;
    std::vector<Weak<DiceQuestItem>> items;
    std::vector<int> sortedQuestOrderIndexList;
};

}
