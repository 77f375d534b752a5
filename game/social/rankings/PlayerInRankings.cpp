#include "game/social/rankings/PlayerInRankings.h"

#include "engine/core/Program.h"
#include "engine/core/Random.h"
#include "game/app/Director.h"
#include "game/data/Define.h"
#include "game/levels/LevelDownloadHelper.h"
#include "game/levels/LevelRecords.h"
#include "game/levels/PlayerInfo.h"
#include "game/Prelude.h"
#include "platform/backend/ConfigManager.h"

namespace Custom
{

using Q7NPlatform::Q7KXConfig::ConfigManager, Q7NPlatform::Q7KXConfig::Environment, Q7NPlatform::Vudazadaz::VudazadazHelper;

static const AtStart namesThePlayer(StartStage::CodeLoaded, [] { VudazadazHelper::SetExternalFunctionsDelegate(New<PlayerInRankings>()); });
static const ListEntry tellsTheRankings(LevelRecords::Cleared, 910, [](const GameEndResult&) { PlayerInRankings::UpdateData(); });
static const ListEntry entersTheRankings(Director::WithPlatform, Director::Late::LeaderboardMigration,
                                         PlayerInRankings::CheckNeedMigration);

std::string PlayerInRankings::MyTeamId() const { return "team_id_cannot_exist"; }
std::string PlayerInRankings::MyName() const { return TempMyName(); }
std::optional<std::string> PlayerInRankings::MyCountry() const { return std::nullopt; }

std::string PlayerInRankings::TempMyName()
{
    constexpr std::string_view key = "VUDAZADAZ_TEMPLATE_TEMP_NAME";
    if (!PlayerPrefsHelper::HasKey(key)) PlayerPrefsHelper::SetString(key, fmt::format("User{:06}", Random::Range(0, 1'000'000)));
    return PlayerPrefsHelper::GetString(key);
}

void PlayerInRankings::UpdateData()
{
    if (!VudazadazHelper::ExFunctions() || !Director::IsNetworkOK()) return;
    const ThemeInfo* const map = LevelDownloadHelper::LoadThemeInfo();
    int level = std::min(PlayerInfo::HighestClearedLevelIndex(), map ? map->MaxLevel : std::numeric_limits<int>::max());
    constexpr int highestOfATester = 300; // among the players' own rows
    if (Define::IsTesting() && ConfigManager::TargetEnvironment() == Environment::Production) level = std::min(level, highestOfATester);
    VudazadazHelper::UploadPlayerData(VudazadazHelper::ExFunctions()->MyName(), level, 0).Start();
}

void PlayerInRankings::CheckNeedMigration()
{
    if (VudazadazHelper::IsNeedMigration()) UpdateData();
}

}
