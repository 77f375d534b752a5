#include "game/social/rankings/RankingTab.h"

#include "game/data/SimpleSound.h"
#include "game/lobby/profile/UserProfileHelper.h"
#include "game/lobby/profile/UserProfileViewPopup.h"
#include "game/Prelude.h"
#include "game/social/rankings/PlayerInRankings.h"
#include "game/ui/PopupUtility.h"
#include "ui_framework/pools/Pool.h"

namespace Custom
{

using namespace Q7NPlatform::Vudazadaz;
using Q7NModule::VQPool::Pool;
using UserProfile::UserProfileHelper, UserProfile::UserProfileViewPopup;

REGISTER(RankingTab)

static const ListEntry fillsTheRankingTab(ContentTab::Contents, int(CustomTabType::LeaderBoard), [] { return "RankingTab"; });

void RankingTab::Init()
{
    table->OnGetTotalCellItemCount = [this] { return Count(); };
    table->OnGetCellItemSize = [](int) { return RankingRow::Size; };
    table->OnGetCellItem = [this](int index) { return MakeRow(index); };
    table->OnReleaseCellItem = [](Node& row) { Pool::AbandonImmediate(row); };
    table->OnScrolling = [this](Vector2) { OnScrolled(); };
    PlayerInRankings::Changed.Add(*this, [this]
    {
        if (isLookedAt) Refresh();
    });
}

// ---- what is shown

void RankingTab::Refresh()
{
    isLookedAt = true;
    regions->SetActive(group != Group::Friends);
    worldOn->SetActive(isOfTheWorld);
    countryOn->SetActive(!isOfTheWorld);
    loads.Renew();
    Load(loads.GetToken()).Start();
}

void RankingTab::Choose(bool isOn, Group chosen)
{
    if (!isOn || std::exchange(group, chosen) == chosen) return;
    SimpleSound::Play("button_click");
    isOfTheWorld = true;
    Refresh();
}

void RankingTab::ChooseRegion(bool ofTheWorld)
{
    isOfTheWorld = ofTheWorld;
    Refresh();
}

bool RankingTab::TakesARequest() const
{
    if (group == Group::Friends) return true;
    return group == Group::Players ? VudazadazHelper::IsWillUpdatePlayersCache() : VudazadazHelper::IsWillUpdateTeamsCache();
}

Task<Ref<RankingTab::Ranking>> RankingTab::Fetch() const
{
    switch (group)
    {
    case Group::Players:
        return isOfTheWorld ? VudazadazHelper::GetGlobalPlayerItemDataCollection() : VudazadazHelper::GetLocalPlayerItemDataCollection();
    case Group::Teams:
        return isOfTheWorld ? VudazadazHelper::GetGlobalTeamItemDataCollection() : VudazadazHelper::GetLocalTeamItemDataCollection();
    case Group::Friends: return VudazadazHelper::GetFriendItemDataCollection();
    }
}

/// What is known already is there at once; else the list is empty until it comes. Another choice ends the wait.
Task<> RankingTab::Load(Cancellation::Token token)
{
    disconnected->SetActive(false);
    friendless->SetActive(false);
    loading->SetActive(TakesARequest());
    if (TakesARequest())
    {
        ranking = nullptr;
        table->RefreshAll(true);
        OnScrolled();
    }
    const Ref<Ranking> fetched = co_await Fetch();
    if (token.IsCancelled()) co_return;
    ranking = fetched;
    loading->SetActive(false);
    disconnected->SetActive(!ranking || !ranking->HasData());
    friendless->SetActive(group == Group::Friends && ranking && ranking->HasData() && ranking->Datas.size() <= 1);
    constexpr float edge = 14;
    table->GetNode().Stretch(edge, HasOnlyHisOwnPlace() ? edge + RankingRow::Size.y : edge, edge, edge);
    table->RefreshAll(true);
    OnScrolled();
}

// ---- rows

Ptr<RankingTab::RowData> RankingTab::Mine() const
{
    return ranking && ranking->HasRank() && ranking->MyItemData->Rank <= RankingRow::LastRank ? ranking->MyItemData : nullptr;
}

Ptr<Node> RankingTab::MakeRow(int index)
{
    const Ptr<RankingRow> row = Pool::GetItem<RankingRow>("RankingRow", table->Content());
    if (!row) return nullptr;
    const Ref<RowData> data = ranking->Datas.at(size_t(index));
    row->GetNode().SetScale(1);
    row->SetData(*data);
    row->WhenTapped = [this, data, node = &row->GetNode()] { OnTapped(data, *node); };
    return row->GetNode();
}

void RankingTab::OnScrolled()
{
    const float view = table->GetNode().Size().y, at = std::abs(table->Content().AnchoredPosition().y);
    topButton->SetActive(at > view / 2);
    bottomButton->SetActive(at < table->Content().Size().y - view * 1.5f);
    ShowMyRow();
}

/// His row lies over the list's edge behind which his place is. Without one it lies below.
void RankingTab::ShowMyRow()
{
    const Ptr<RowData> mine = Mine();
    const bool isOutOfSight = mine && !table->GetListItem(mine->Rank - 1);
    myRow->GetNode().SetActive(isOutOfSight || HasOnlyHisOwnPlace());
    if (!myRow->GetNode().IsActive()) return;

    if (mine) myRow->SetData(*mine);
    else myRow->SetOwnWithoutRank();
    const float place = mine ? float(mine->Rank - 1) * RankingRow::Size.y : std::numeric_limits<float>::max();
    const float edge = place < std::abs(table->Content().AnchoredPosition().y) ? 1.f : 0.f;
    myRow->GetNode().SetAnchors({0.5f, edge}, {0.5f, edge});
    myRow->GetNode().SetAnchoredPosition({0, (edge > 0 ? -1 : 1) * RankingRow::Size.y / 2, 0});
    myRow->WhenTapped = [this] { table->FocusItem(Mine() ? Mine()->Rank - 1 : Count() - 1, 0.5f, 0.5f); };
}

void RankingTab::OnTapped(Ref<RowData> data, const Node& row)
{
    const Ref<VudazadazUserItemDataBase> player(dynamic_cast<VudazadazUserItemDataBase*>(data.Get()));
    if (!player || player->IsMine()) return;
    profileBubble->Show(row.ToWorld(row.LocalRect().Center()), [player]
    {
        std::optional<Q7NPlatform::CommonDB::CommonDBData> common = player->Common;
        PopupUtility::Show<UserProfileViewPopup>({.ProfileInfo = UserProfileHelper::GetUserProfileInfo(common ? &*common : nullptr),
                                                  .TeamId = player->TeamId,
                                                  .UserName = player->Name,
                                                  .TeamName = player->TeamName,
                                                  .BadgeIndex = player->TeamBadgeIndex,
                                                  .LevelCount = player->Score1});
    });
}

}
