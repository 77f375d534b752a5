/*
 * Gathers what a ranking shows of a player from two sources: the People tables when the user is
 * found there, otherwise the bands and the common_records rows of the database.
 */
#include "sandbox/backend/rankings/PublicRecord.h"

#include "engine/core/Describe.h"
#include "platform/band/TeamInfo.h"
#include "sandbox/backend/band/Bands.h"
#include "sandbox/Database.h"

namespace Sandbox
{

using Engine::Json, Engine::JsonObject;

JsonObject PublicRecordOf(const std::string& user)
{
    // All four keys exist from the start, so a user found nowhere still gets empty objects.
    JsonObject shown{
        {"metaData", JsonObject()}, {"commonInt", JsonObject()}, {"commonFloat", JsonObject()}, {"commonString", JsonObject()}};
    const People::Person* person = People::Find(user);
    // A negative team must not reach the index below; such a person is looked up among the bands
    // instead.
    if (person && person->team >= 0)
    {
        const People::Team& team = People::Teams()[size_t(person->team)];
        shown["metaData"] = Q7NPlatform::Band::TeamInfo{team.id, team.name, team.badge}.ToMetaData();
    }
    else if (const auto team = Bands::Find(Bands::TeamOf(user)))
        shown["metaData"] = Q7NPlatform::Band::TeamInfo{team->_id, team->name, std::stoi(*team->metaData.Find("badgeIndex"))}.ToMetaData();
    // For one of the People, the float and string maps stay empty.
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
