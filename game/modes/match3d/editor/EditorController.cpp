/*
 * Edits one level in memory: which kinds are in its box, how many lie in front, and which are
 * goals. The three lists are tied together by kind, so taking a kind out of the box also takes it
 * out of the other two. Nothing reaches the disk before Save(), and the text noted at the last
 * load or save tells whether there are changes.
 */
#include "game/modes/match3d/editor/EditorController.h"

#include "engine/resources/Resources.h"

namespace Custom::Match3D
{

std::vector<std::string> EditorController::Catalogue()
{
    std::vector<std::string> kinds;
    // A mesh counts as a sweet by its name alone, without folder and extension.
    for (const std::string& file : Resources::List("objects"))
        if (const std::filesystem::path path(file); path.extension() == ".mesh" && PieceCount{path.stem()}.IsSweet())
            kinds.push_back(path.stem());
    return kinds;
}

static std::string TextOf(const Level& level) { return WriteJson(ToJson(level)); }

bool EditorController::IsModified() const { return TextOf(level) != saved; }

int EditorController::Nearest(int index) { return std::clamp(index, 0, Level::CountWithOwn() - 1); }

void EditorController::Load(int index)
{
    const int nearest = Nearest(index);
    // Comes first because it can throw; index and saved text then still belong to the old level.
    level = Level::Load(nearest);
    levelIndex = nearest;
    saved = TextOf(level);
}

void EditorController::NewLevel()
{
    // One past the last index, as indices start at 0. The level has no file until it is saved.
    levelIndex = Level::CountWithOwn();
    level = {.seconds = 0};
    // Noted at once, so an untouched new level does not count as modified.
    saved = TextOf(level);
}

void EditorController::Save()
{
    level.Save(levelIndex);
    saved = TextOf(level);
}

// ---- the box

static PieceCount* Find(std::vector<PieceCount>& counts, std::string_view kind)
{
    const auto found = std::ranges::find(counts, kind, &PieceCount::kind);
    return found == counts.end() ? nullptr : &*found;
}

static int CountIn(const std::vector<PieceCount>& counts, std::string_view kind)
{
    const auto found = std::ranges::find(counts, kind, &PieceCount::kind);
    return found == counts.end() ? 0 : found->count;
}

static void Remove(std::vector<PieceCount>& counts, std::string_view kind)
{
    std::erase_if(counts, [&](const PieceCount& one) { return one.kind == kind; });
}

int EditorController::CountOf(std::string_view kind) const { return CountIn(level.objects, kind); }

void EditorController::AddBoard(const std::string& kind)
{
    if (!Contains(kind)) level.objects.push_back({kind, Step});
}

void EditorController::RemoveBoard(const std::string& kind)
{
    if (!Contains(kind)) return;
    Remove(level.objects, kind);
    Remove(level.inFront, kind);
    ToggleMission(kind, false);
}

int EditorController::FrontCountOf(std::string_view kind) const { return CountIn(level.inFront, kind); }

void EditorController::InputFrontCount(const std::string& kind, int count)
{
    // The old entry goes first, so a kind is listed once at most; 0 leaves it out altogether.
    Remove(level.inFront, kind);
    if (count != 0) level.inFront.push_back({kind, count});
}

void EditorController::PlusCount(const std::string& kind)
{
    if (Contains(kind)) SetCount(kind, CountOf(kind) + Step);
}

void EditorController::MinusCount(const std::string& kind)
{
    // With 6 there, 3 remain; with 3, the kind goes entirely, so no entry of 0 is left behind.
    if (CountOf(kind) > Step) SetCount(kind, CountOf(kind) - Step);
    else RemoveBoard(kind);
}

/// A goal grows and shrinks with what is there, and always wants something that can be found.
void EditorController::SetCount(const std::string& kind, int count)
{
    // The kind must be in the box, which both callers have checked, as Find() would give null
    // otherwise. From 9 to 12, a goal of 9 becomes 12; from 9 to 6, a goal of 3 would become 0 and
    // is held at 1.
    const int change = count - CountOf(kind);
    Find(level.objects, kind)->count = count;
    if (PieceCount* goal = Find(level.goals, kind)) goal->count = std::clamp(goal->count + change, 1, count);
}

// ---- goals

bool EditorController::ContainsMission(std::string_view kind) const { return CountIn(level.goals, kind) > 0; }

void EditorController::ToggleMission(const std::string& kind, bool isMission)
{
    // Switching a goal on asks for all that are in the box now; SetCount() keeps it in step later.
    if (!isMission) Remove(level.goals, kind);
    else if (Contains(kind) && !ContainsMission(kind)) level.goals.push_back({kind, CountOf(kind)});
}

}
