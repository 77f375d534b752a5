#include "tools/solver/SolverRecord.h"

#include "engine/device/Phone.h"
#include "game/app/diagnostics/LogFileUploadManager.h"

#include <fmt/ranges.h>

std::vector<std::string> SolverRecord::Header()
{
    return {"RepoId",
            "AppVersion",
            "LevelIndex",
            "TryNumber",
            "EndResult",
            "InitialMoveCount",
            "UsedMoveCount",
            "ShuffleCount",
            "LeftMissions",
            "LeftEntities",
            "MoveCoordinates",
            "CascadeCount",
            "MaxCascadeCount",
            "CharacterBoosterCount",
            "CharacterBoosterName"};
}

static std::string Joined(const SolverRecord::Counts& counts)
{
    std::vector<std::string> words;
    for (const auto& [name, count] : counts) words.push_back(fmt::format("{}:{}", name, count));
    return fmt::format("{}", fmt::join(words, ","));
}

std::vector<std::string> SolverRecord::GetValue() const
{
    return {LogFileUploader::LogData().GetRepoId(),
            Engine::Phone::Get().AppVersion(),
            std::to_string(LevelIndex),
            std::to_string(TryNumber),
            Engine::NameOf(EndResult),
            std::to_string(InitialMoveCount),
            std::to_string(UsedMoveCount),
            std::to_string(ShuffleCount),
            Joined(LeftMissions),
            Joined(LeftEntities),
            "", // no solver tells where its moves were
            std::to_string(CascadeCount),
            std::to_string(MaxCascadeCount),
            std::to_string(CharacterBoosterCount),
            CharacterBoosterName};
}
