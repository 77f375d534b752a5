/*
 * Reads, writes and checks the levels of the match-three heap. Load prefers a maker's file over
 * the built-in one, and Save writes such a file. Neither of them calls Fault, so whoever needs a
 * level that can be won has to ask it separately.
 */
#include "game/modes/match3d/Level.h"

#include "engine/drawing/Mesh.h"
#include "engine/resources/Resources.h"
#include "engine/store/Folders.h"
#include "game/modes/match3d/SizeData.h"

namespace Custom::Match3D
{

std::string PieceCount::Icon() const
{
    std::string icon = "icon_mission_" + kind;
    // The cast matters: tolower is undefined for a negative char.
    std::ranges::transform(icon, icon.begin(), [](char c) { return char(std::tolower((unsigned char)c)); });
    return icon;
}

bool PieceCount::IsSweet() const { return kind.starts_with("Zaf3_") && Resources::Exists(fmt::format("objects/{}.mesh", kind)); }

Level Level::Load(int index)
{
    Level level;
    const std::filesystem::path own = MakersFiles::Level(index);
    // Built-in files count from 1 and the index is clamped, so 0 reads sweets/1, and 150 without a
    // maker's file reads sweets/100.
    FromJson(level,
             ParseJson(std::filesystem::exists(own) ? ReadFile(own)
                                                    : Resources::ReadText(fmt::format("sweets/{}", std::clamp(index, 0, Count - 1) + 1))));
    if (level.objects.empty()) // it would be won at once
        throw std::runtime_error(fmt::format("level is null (param: levelIndex={0})", index));
    return level;
}

// Counts on from 100 until a number is missing: with files for 100, 101 and 103 it returns 102.
int Level::CountWithOwn()
{
    int count = Count;
    while (std::filesystem::exists(MakersFiles::Level(count))) ++count;
    return count;
}

void Level::Save(int index) const
{
    std::filesystem::create_directories(MakersFiles::Folder());
    WriteFile(MakersFiles::Level(index), WriteJson(ToJson(*this)));
}

int Level::ObjectCount() const
{
    return std::accumulate(objects.begin(), objects.end(), 0, [](int sum, const PieceCount& one) { return sum + one.count; });
}

// Reports the first fault found. An empty object list needs no test here, as the first goal then
// finds no sweets.
std::string Level::Fault() const
{
    constexpr size_t mostGoals = 4;
    if (seconds <= 0) return "there is no time";
    if (goals.empty() || goals.size() > mostGoals) return fmt::format("there are {} goals; 1 to {} have room", goals.size(), mostGoals);
    for (const PieceCount& one : objects)
    {
        if (!one.IsSweet()) return fmt::format("there is no {}", one.kind);
        if (one.count <= 0 || one.count % 3 != 0) return fmt::format("{} {} cannot all be matched in threes", one.count, one.kind);
        if (std::ranges::count(objects, one.kind, &PieceCount::kind) > 1) return fmt::format("{} is listed twice", one.kind);
    }
    for (const PieceCount& goal : goals)
    {
        const auto there = std::ranges::find(objects, goal.kind, &PieceCount::kind);
        // The order protects there->count from being read at the end of the list. A goal need not
        // be a multiple of three: 4 out of 6 will do.
        if (there == objects.end() || goal.count <= 0 || goal.count > there->count)
            return fmt::format("{} {} cannot be collected", goal.count, goal.kind);
        if (std::ranges::count(goals, goal.kind, &PieceCount::kind) > 1) return fmt::format("{} is wanted twice", goal.kind);
    }
    return {};
}

}
