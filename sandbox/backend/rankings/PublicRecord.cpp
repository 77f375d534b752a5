#include "sandbox/backend/rankings/PublicRecord.h"

#include "engine/core/Describe.h"
#include "platform/band/TeamInfo.h"
#include "sandbox/backend/band/Bands.h"
#include "sandbox/Database.h"

namespace Sandbox
{

using Engine::Json, Engine::JsonObject, Q7NPlatform::Band::TeamInfo;

static TeamInfo TeamInfoOf(const std::string& id)
{
    if (const People::Team* team = People::FindTeam(id)) return {team->id, team->name, team->badge};
    Bands::Team team = Bands::Find(id).value();
    return {team._id, team.name, std::stoi(team.metaData["badgeIndex"])};
}

JsonObject PublicRecordOf(const std::string& user)
{
    JsonObject shown{
        {"metaData", JsonObject()}, {"commonInt", JsonObject()}, {"commonFloat", JsonObject()}, {"commonString", JsonObject()}};
    if (const std::string team = Bands::TeamOf(user); !team.empty()) shown["metaData"] = TeamInfoOf(team).ToMetaData();
    const People::Person* person = People::Find(user);
    if (person) shown["commonInt"] = Engine::ToJson(person->CommonInt());
    else if (const auto record = Database::Find("SELECT record FROM common_records WHERE user = ?", {user}))
    {
        const Json common = Engine::ParseJson(*record);
        shown["commonInt"] = common.at("intDataMap");
        shown["commonFloat"] = common.at("floatDataMap");
        shown["commonString"] = common.at("stringDataMap");
    }
    return shown;
}

}
