#include "game/events/hero_rush/HeroRushPopups.h"

#include "engine/core/Clock.h"
#include "engine/text/AsWritten.h"
#include "game/app/ConstantText.h"
#include "game/data/SimpleSound.h"
#include "game/lobby/teams/TeamInfoPopup.h"
#include "game/Prelude.h"
#include "game/rewards/RewardBubble.h"
#include "game/ui/time/TextTimer.h"
#include "game/ui/tutorial/UITutorialPopup.h"
#include "ui_framework/input_locks/ScreenLock.h"
#include "ui_framework/pools/Pool.h"

namespace Custom
{

using Q7NModule::VQPool::Pool;
using enum Const::ConstantTextKey;

REGISTER(HeroRushJoinPopup)
REGISTER(HeroRushChest)
REGISTER(HeroRushStandings)
REGISTER(HeroRushMainPopup)
REGISTER(HeroRushResultPopup)
REGISTER(HeroRushGainItemPopup)
REGISTER(HeroRushTutorialPopup)

static TimeSpan TimeLeft() { return HeroRush::Instance()->RemainTime(); }

/// For the samples.
static Ref<Contest::Group> SampleGroup(bool isOver)
{
    const auto group = New<Contest::Group>(isOver ? 0 : 200'000, isOver);
    for (const char* name :
         {"Apfelstrudel", "Wilhelmina Butterscotch", "솜사탕", "Nougat", "User123456", "さくらもち", "Crème Brûlée", "Biscuit"})
    {
        Q7NPlatform::Merrik::LeaderboardValue value;
        value.userId = name;
        value.score = 42 - 5 * int(group->itemDatas.size());
        group->itemDatas.push_back(New<Contest::Row>(name, value, int(group->itemDatas.size()) + 1));
    }
    return group;
}

// ---- joining

void HeroRushJoinPopup::OnWillEnter()
{
    wasAskedForName = false;
    timer->CountDown(TimeLeft);
}

/// Who gives no name joins under the one that the rankings made for him.
Task<> HeroRushJoinPopup::Join()
{
    if (!std::exchange(wasAskedForName, true)) co_await Contest::AskForName();
    Close(co_await HeroRush::Instance()->JoinFromScreen());
}

// ---- the standings

void HeroRushChest::SetHolder(Ptr<const Contest::Row> row)
{
    plate->SetActive(bool(row));
    if (!row) return;
    ownPlate->SetActive(row->IsMine());
    holder->SetText(AsWritten(row->Name));
    score->SetText(std::to_string(row->Score));
}

void HeroRushChest::ShowPrize()
{
    constexpr int mostColumns = 5;
    constexpr float padding = 50;
    const RewardInfos rewards = HeroRush::Instance()->RewardsFor(rank);
    if (rewards.empty()) return;
    const Ptr<RewardBubble> bubble = RewardBubble::Show(rewards, {0, 100, 0}, GetNode(),
                                                        {.localScale = 0.8f,
                                                         .constraint = RewardBubbleLook::Constraint::FixedColumnCount,
                                                         .fixedRowOrColumn = std::min(int(rewards.size()), mostColumns),
                                                         .bubbleColor = BubbleColor::Purple});
    if (!bubble) return;
    if (rank == 2) bubble->SetPivotLeft(padding);
    if (rank == 3) bubble->SetPivotRight(padding);
    bubble->SetFrontLayer();
}

void HeroRushStandings::OnCreated()
{
    table->OnGetTotalCellItemCount = [this] { return group ? int(group->itemDatas.size()) : 0; };
    table->OnGetCellItemSize = [](int) { return RankingRow::Size; };
    table->OnGetCellItem = [this](int index) { return MakeRow(index); };
    table->OnReleaseCellItem = [](Node& row) { Pool::AbandonImmediate(row); };
    table->OnScrolling = [this](Vector2) { OnScrolled(std::abs(table->Content().AnchoredPosition().y)); };
}

void HeroRushStandings::Show(Ref<Contest::Group> shown)
{
    group = std::move(shown);
    const auto& rows = group->itemDatas;
    for (size_t i = 0; i < chests.size(); ++i) chests[i]->SetHolder(i < rows.size() ? rows[i].Get() : nullptr);
    table->RefreshAll(true);
    lastTick = 0;
    OnScrolled(0);
}

Ptr<Node> HeroRushStandings::MakeRow(int index)
{
    const Ptr<RankingRow> row = Pool::GetItem<RankingRow>("RankingRow", table->Content());
    if (!row) return nullptr;
    row->GetNode().SetScale(1);
    row->SetData(*group->itemDatas.at(size_t(index)));
    row->WhenTapped = nullptr;
    if (const auto& team = group->itemDatas[size_t(index)]->TeamInfo; team && team->HasTeam())
        row->WhenTapped = [this, id = team->teamId, node = &row->GetNode()]
        { teamBubble->Show(node->ToWorld(node->LocalRect().Center()), [id] { TeamInfoPopup::OpenPopup(id, "ByMerrikRush").Start(); }); };
    return row->GetNode();
}

Ptr<Contest::Row> HeroRushStandings::Mine() const
{
    const auto mine = std::ranges::find_if(group->itemDatas, &Contest::Row::IsMine);
    return mine == group->itemDatas.end() ? nullptr : Ptr<Contest::Row>(*mine);
}

/// It ticks with each row that goes by.
void HeroRushStandings::OnScrolled(float to)
{
    const Ptr<Contest::Row> mine = group ? Mine() : nullptr;
    const bool isFurtherDown = mine && float(mine->Rank) * RankingRow::Size.y > to + table->GetNode().Size().y;
    myRow->GetNode().SetActive(isFurtherDown);
    if (isFurtherDown)
    {
        myRow->SetData(*mine);
        myRow->WhenTapped = [this] { table->FocusItem(Mine()->Rank - 1, 0.5f, 0.5f); };
    }
    if (std::abs(to - lastTick) < RankingRow::Size.y) return;
    lastTick = to;
    SimpleSound::Play("ranking");
}

// ---- while it runs

auto HeroRushMainPopup::Samples() const -> std::vector<Sample> { return {SampleGroup(false)}; }

void HeroRushMainPopup::OnWillEnter()
{
    standings->Show(Param());
    timer->CountDown(TimeLeft);
    HeroRush::Instance()->Changed.Add(*this, [this]
    {
        if (const auto& group = HeroRush::Instance()->CurrentGroup()) standings->Show(group);
    });
}

void HeroRushMainPopup::OnDidEnter()
{
    if (!HeroRush::KnowsTheRules()) ShowTheRules().Start();
}

Task<> HeroRushMainPopup::ShowTheRules()
{
    {
        const Q7NModule::Core::ScreenMultiLock lock;
        co_await Frame.Delay(0.3, WhileInUse());
    }
    UITutorial::Step step;
    step.showCurtain = step.enableTouchOnMask = true;
    step.showOnMask = infoButton;
    step.message = Const::Text::GetLocalizedString(HeroRushTutorial);
    step.messagePosition = {0, 100};
    step.fingerPosition = infoButton->Position();
    step.triggerKey = "HeroRushMainPopup";
    step.callbackAfter = [] { HeroRush::KnowsTheRules = true; };
    co_await PopupUtility::ShowAsync<UITutorial::UITutorialPopup>({step});
}

void HeroRushMainPopup::OnClickInfo()
{
    UITutorial::SetTrigger("HeroRushMainPopup");
    PopupUtility::Show<HeroRushTutorialPopup>();
}

// ---- when it is over

auto HeroRushResultPopup::Samples() const -> std::vector<Sample>
{
    return {HeroRushResult{SampleGroup(true), true}, HeroRushResult{SampleGroup(true)}};
}

void HeroRushResultPopup::OnWillEnter()
{
    standings->Show(Param().standings);
    claimButton->SetActive(Param().hasPrize);
    closeButton->SetActive(!Param().hasPrize);
}

auto HeroRushGainItemPopup::Samples() const -> std::vector<Sample>
{
    return {HeroRushPrize{1, {RewardInfo::Coin(200), RewardInfo::HeartInfinite(120)}}, HeroRushPrize{3, {RewardInfo::HeartInfinite(30)}}};
}

void HeroRushGainItemPopup::OnWillEnter()
{
    Prepare({Param().rewards, {}, GainPopupFlag::CoinWithRibbon, RewardDrawer::DrawFlag::GlowAndFlare, GainWhere::Common});
    for (const Weak<RewardDrawer>& drawer : rewardDrawerHolder->GetDrawers()) drawer->GetNode().SetScale(1);
    const size_t place = size_t(std::clamp(Param().rank, 1, int(chests.size())) - 1);
    for (size_t i = 0; i < chests.size(); ++i) chests[i]->GetNode().SetActive(i == place);
    medal->SetSprite(std::array{"MedalGold", "MedalSilver", "MedalBronze"}.at(place));
    description->SetText(Const::Text::GetLocalizedString(HeroRushRewardDesc));
    rewardRoot->SetActive(false);
    claimButton->SetActive(false);
}

Task<> HeroRushGainItemPopup::OpenChest()
{
    constexpr double crouching = 0.666, jumping = 0.3;
    const Q7NModule::Core::ScreenMultiLock lock;
    const auto chest = std::ranges::find_if(chests, [](const auto& each) { return each->GetNode().IsActive(); });
    co_await Frame.Delay(crouching, WhileInUse());
    for (int jump = 0; jump < 3; ++jump)
    {
        SimpleSound::Play("sfx_reward_chest_jump");
        JumpLocalTo((*chest)->GetNode(), (*chest)->GetNode().LocalPosition(), 40, 1, float(jumping));
        co_await Frame.Delay(jumping, WhileInUse());
    }
    SimpleSound::Play("open_chest");
    (*chest)->SetTrigger("open");
    co_await Frame.Delay(0.5, WhileInUse());
    rewardRoot->SetActive(true);
    rewardRoot->SetScale(0);
    ScaleTo(*rewardRoot, 1, 0.3f).SetEase(EaseKind::OutBack);
    claimButton->SetActive(true);
}

void HeroRushGainItemPopup::OnClaimItem()
{
    claimButton->SetActive(false);
    ShowAnimateGainAndClose().Start();
}

void HeroRushGainItemPopup::OnWillLeave()
{
    GainItemPopupBase::OnWillLeave();
    GainAnimateHelper::ClearCachedRewardInfos(GainWhere::Common); // whatever did not fly
}

}
