#pragma once

#include "match3/model/IGameController.h"

namespace Gildrake
{

/// What a check has to tell the level's designer. A level with an error must not be saved; a warning is advice.
struct LevelVerifyResult
{
    std::vector<std::string> warningMessages, errorMessages;

    /// The same in English stands below a message in Korean.
    void AddError(std::string message, std::string_view inEnglish = {}) { errorMessages.push_back(Both(std::move(message), inEnglish)); }
    void AddWarning(std::string message, std::string_view inEnglish = {})
    {
        warningMessages.push_back(Both(std::move(message), inEnglish));
    }

private:
    static std::string Both(std::string message, std::string_view inEnglish)
    {
        return inEnglish.empty() ? message : fmt::format("{}\n{}", message, inEnglish);
    }
};

/// The findings of many levels.
struct AllLevelVerifyResult
{
    int errorCount = 0, warningCount = 0;
    std::map<std::string, std::map<int, std::vector<std::string>>> outputData; // by the verifier's class, then by the level's number
};

/// Looks for one way in which a level cannot play as it was meant. The game lists those that it wants; none runs during play.
class ILevelVerify : public Object
{
public:
    /// There is no result when the check itself failed: then the level has not passed.
    std::optional<LevelVerifyResult> CheckLevel(IGameController& controller);

protected:
    virtual void Check(IGameController& controller, LevelVerifyResult& result) = 0;
};

struct LevelVerifyUtility
{
    /// Whether it lets anything come at all.
    static bool IsValidSpawnSetting(const SpawnPieceGlobalSetting& spawnSetting);

    /// Whether the level can bring such an entity onto the board in play. False when that cannot be told.
    static bool IsSpawnable(const IGameController& controller, const Entity& entity);

    /// Runs all the verifiers of the level's game, and adds what they find. One that fails counts as an error.
    static void VerifyAll(IGameController& controller, int levelIndex, AllLevelVerifyResult& all);
};

}
