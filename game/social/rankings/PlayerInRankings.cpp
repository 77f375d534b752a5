/*
 * Tells the rankings who the player is and how far he has come. The helper gets an instance of
 * this class and asks it for name, country and team, which come from the team database. UpdateData
 * uploads the name and progress; it runs after a new highest level, after a change of the player's
 * team data, and at a late start step if a migration is due.
 */
#include "game/social/rankings/PlayerInRankings.h"

#include "engine/core/Program.h"
#include "engine/core/Random.h"
#include "game/analytics/NamedFailure.h"
#include "game/app/Director.h"
#include "game/data/Define.h"
#include "game/data/EventStanding.h"
#include "game/levels/LevelEpisodeData.h"
#include "game/levels/PlayerInfo.h"
#include "game/Prelude.h"
#include "platform/backend/ConfigManager.h"
#include "platform/band/TeamDBController.h"

namespace Custom
{

using Q7NPlatform::Band::Team, Q7NPlatform::Band::TeamDBController, Q7NPlatform::Band::User;
using Q7NPlatform::Q7KXConfig::ConfigManager, Q7NPlatform::Q7KXConfig::Environment, Q7NPlatform::Vudazadaz::VudazadazHelper;

static const AtStart namesThePlayer(StartStage::CodeLoaded, [] { VudazadazHelper::SetExternalFunctionsDelegate(New<PlayerInRankings>()); });
/// A frame later, when all that a win counts for is booked.
static Task<> TellOfHisLevel()
{
    co_await Frame.Next();
    PlayerInRankings::UpdateData();
}
static const ListEntry tellsTheRankings(PlayerInfo::AfterSetHighestClear, 0, [] { TellOfHisLevel().Start(); });
static const ListEntry entersTheRankings(Director::WithPlatform, Director::Late::LeaderboardMigration,
                                         PlayerInRankings::CheckNeedMigration);

bool PlayerInRankings::IsReadyTeamAPI() const { return TeamDBController::Instance().Initialized(); }

std::string PlayerInRankings::MyTeamId() const
{
    const auto& teams = TeamDBController::Instance();
    return teams.HasTeam() ? teams.TeamData().UId : "team_id_cannot_exist";
}

std::string PlayerInRankings::MyName() const
{
    // Until the team database knows a name, the stored substitute stands in, so the name is not
    // empty.
    const std::string name = TeamDBController::Instance().MyData().Name;
    return name.empty() ? TempMyName() : name;
}

std::optional<std::string> PlayerInRankings::MyCountry() const
{
    const std::string country = TeamDBController::Instance().MyData().Locale;
    return country.empty() ? std::nullopt : std::optional(country);
}

/// With another name or team he finds the rankings fetched again when he next looks at them.
static void FollowHisTeam(const User& user, const Team& team)
{
    [[clang::no_destroy]] static std::pair<std::string, std::string> last;
    const std::pair now(user.Name, team.UId);
    // The exchange stores the new pair even as it compares the old one, so the same name and team
    // do not reserve another fetch. The upload below happens either way.
    if (std::exchange(last, now) != now) VudazadazHelper::ReserveUpdateAllCaches();
    PlayerInRankings::UpdateData();
    PlayerInRankings::Changed();
}

static const AtStart followsHisTeam(StartStage::BeforeFirstScene,
                                    [] { TeamDBController::Instance().OnMyDataValueChanged.Add(FollowHisTeam); });

std::string PlayerInRankings::TempMyName()
{
    static SavedValue<std::string> name{"VUDAZADAZ_TEMPLATE_TEMP_NAME", OnPhone};
    // Drawn once and then kept on the phone, so the player does not change names between starts.
    // The number is padded to six digits: 42 gives User000042.
    if (!name.IsStored()) name = fmt::format("User{:06}", Random::Range(0, 1'000'000));
    return name();
}

void PlayerInRankings::UpdateData()
{
    // The name is asked for through ExFunctions below, so without them there is nothing to upload.
    if (!VudazadazHelper::ExFunctions() || !Director::IsNetworkOK()) return;
    int level = std::clamp(PlayerInfo::HighestClearedLevelIndex(), 0, LevelEpisodeData::MaxLevel());
    int inCups = EventStanding::ClearedInCups;
    if (Define::IsTesting() && ConfigManager::TargetEnvironment() == Environment::Production) // among the players' own rows
    {
        // A tester's level 1200 goes up as 300 and 35 in the cups as 20; lower values stay as they
        // are.
        level = std::min(level, 300);
        inCups = std::min(inCups, 20);
    }
    const std::string name = VudazadazHelper::ExFunctions()->MyName();
    NameFailure("VudazadazMediator.UpdateData : ", VudazadazHelper::UploadPlayerData(name, level, inCups)).Start();
}

void PlayerInRankings::CheckNeedMigration()
{
    if (VudazadazHelper::IsNeedMigration()) UpdateData();
}

}
