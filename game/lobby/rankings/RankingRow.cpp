#include "game/lobby/rankings/RankingRow.h"

#include "engine/text/AsWritten.h"
#include "game/levels/PlayerInfo.h"
#include "game/lobby/profile/UserProfileHelper.h"
#include "game/Prelude.h"
#include "game/ui/TeamBadge.h"
#include "platform/leaderboard/VudazadazHelper.h"

namespace Custom
{

using namespace Q7NPlatform::Vudazadaz;
using UserProfile::UserProfileHelper;

REGISTER(RankingRow)

void RankingRow::SetData(const VudazadazItemData& data)
{
    if (const auto* team = dynamic_cast<const VudazadazTeamItemData*>(&data))
        return Show({.rank = team->Rank,
                     .isMine = team->IsMine(),
                     .name = team->Name,
                     .second = fmt::format("{}/{}", team->MemberCount, VudazadazHelper::TeamCapacity()),
                     .badge = team->TeamBadgeIndex,
                     .count = team->Score});
    const auto& player = dynamic_cast<const VudazadazUserItemDataBase&>(data);
    std::optional<Q7NPlatform::CommonDB::CommonDBData> common = player.Common;
    Show({.rank = player.Rank,
          .isMine = player.IsMine(),
          .name = player.Name,
          .second = player.HasTeam ? player.TeamName : "",
          .badge = player.TeamBadgeIndex,
          .count = player.Score1,
          .profile = UserProfileHelper::GetUserProfileInfo(common ? &*common : nullptr)});
}

void RankingRow::SetData(const Q7NPlatform::Merrik::MerrikItemData& rival)
{
    Q7NPlatform::CommonDB::CommonDBData common = rival.Common;
    const bool hasTeam = rival.TeamInfo && rival.TeamInfo->HasTeam();
    Show({.rank = rival.Rank,
          .isMine = rival.IsMine(),
          .name = rival.Name,
          .second = hasTeam ? rival.TeamInfo->teamName : "",
          .badge = hasTeam ? rival.TeamInfo->teamBadge : -1,
          .count = rival.Score,
          .profile = UserProfileHelper::GetUserProfileInfo(&common)});
}

void RankingRow::SetOwnWithoutRank()
{
    Show({.name = VudazadazHelper::ExFunctions()->MyName(),
          .count = PlayerInfo::HighestClearedLevelIndex(),
          .profile = UserProfileHelper::GetUserProfileInfo()});
}

void RankingRow::Show(const Content& content)
{
    constexpr int medals = 3, firstMedalSprite = 7;
    const bool hasMedal = content.rank >= 1 && content.rank <= medals, isTeam = !content.profile;
    ground->SetActive(!content.isMine);
    ownGround->SetActive(content.isMine);
    medal->SetActive(hasMedal);
    rank->GetNode().SetActive(!hasMedal);
    if (hasMedal) medal->Get<Text>()->SetText(fmt::format("<sprite={}>", firstMedalSprite + content.rank - 1));
    else rank->SetText(content.rank > LastRank ? fmt::format("{}+", LastRank) : content.rank < 1 ? "-" : std::to_string(content.rank));

    look->GetNode().SetActive(!isTeam);
    crest->GetNode().SetActive(isTeam);
    if (isTeam) crest->SetSprite(TeamBadge::SpriteName(content.badge));
    else look->SetIcon(content.profile);

    playerName->SetText(AsWritten(content.name));
    playerName->GetNode().SetAnchoredPosition({playerName->GetNode().AnchoredPosition().x, content.second.empty() ? 2.f : 22.f, 0});
    teamName->SetText(AsWritten(content.second));
    teamBadge->GetNode().SetActive(!content.second.empty());
    if (!content.second.empty()) teamBadge->SetSprite(isTeam ? "IconTeam" : TeamBadge::SpriteName(content.badge));
    count->SetText(std::to_string(content.count));
}

}
