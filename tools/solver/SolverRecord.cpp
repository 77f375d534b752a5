/*
 * Turns the record of one play into a row of text and sums up the plays of a run. Columns pairs
 * each name with its value, and both Header and GetValue read from it, so headings and cells
 * cannot get out of step. The tally takes records one by one and words the totals on request.
 */
#include "tools/solver/SolverRecord.h"

#include "engine/device/Phone.h"
#include "game/app/diagnostics/LogFileUploadManager.h"

#include <fmt/ranges.h>

// Keeps the order of the counts: ("a", 2) and ("b", 1) become "a:2,b:1", and no counts give an
// empty text.
static std::string Joined(const SolverRecord::Counts& counts)
{
    std::vector<std::string> words;
    for (const auto& [name, count] : counts) words.push_back(fmt::format("{}:{}", name, count));
    return fmt::format("{}", fmt::join(words, ","));
}

std::vector<std::pair<std::string, std::string>> SolverRecord::Columns() const
{
    return {{"RepoId", LogFileUploader::LogData().GetRepoId()},
            {"AppVersion", Engine::Phone::Get().AppVersion()},
            {"LevelIndex", std::to_string(LevelIndex)},
            {"TryNumber", std::to_string(TryNumber)},
            {"EndResult", Engine::NameOf(EndResult)},
            {"InitialMoveCount", std::to_string(InitialMoveCount)},
            {"UsedMoveCount", std::to_string(UsedMoveCount)},
            {"ShuffleCount", std::to_string(ShuffleCount)},
            {"LeftMissions", Joined(LeftMissions)},
            {"LeftEntities", Joined(LeftEntities)},
            {"MoveCoordinates", ""}, // no solver tells where its moves were
            {"CascadeCount", std::to_string(CascadeCount)},
            {"MaxCascadeCount", std::to_string(MaxCascadeCount)},
            {"CharacterBoosterCount", std::to_string(CharacterBoosterCount)},
            {"CharacterBoosterName", CharacterBoosterName}};
}

std::vector<std::string> SolverRecord::Header()
{
    // The names do not depend on the values, so a default record will do. It stays in a local
    // because the view below only refers to it.
    const auto columns = SolverRecord().Columns();
    const auto names = columns | std::views::keys;
    return {names.begin(), names.end()};
}

std::vector<std::string> SolverRecord::GetValue() const
{
    const auto columns = Columns();
    const auto values = columns | std::views::values;
    return {values.begin(), values.end()};
}

void SolverTally::Add(const SolverRecord& record)
{
    // Cancelled levels are a set, so one that fails three times is named once, while ended and won
    // count plays. A win, a MOVE and a CANCEL give ended 2, won 1 and one level.
    if (record.EndResult == SolverEnd::CANCEL) cancelled.insert(record.LevelIndex);
    else ++ended;
    if (record.EndResult == SolverEnd::WIN) ++won;
}

std::string SolverTally::Plays() const { return fmt::format("{} played to the end, {} won", ended, won); }

std::string SolverTally::Cancelled() const
{
    return cancelled.empty() ? "" : fmt::format("Did not open, or did not end: level {}", fmt::join(cancelled, ", "));
}
