/*
 * Holds the scale, turn and offset of each listed kind of sweet, and settles which set of them is
 * in force. The first use reads the maker's own file if it is there and sound, and otherwise the
 * sizes that ship with the game. Data() and Save() then share that one object in memory.
 */
#include "game/modes/match3d/SizeData.h"

#include "engine/resources/Resources.h"
#include "engine/store/Folders.h"

namespace Custom::Match3D
{

// The reference points into the vector: adding another kind or calling UpdateTypes() can make it
// invalid, so don't keep it.
EntitySizeData& AllEntitiesSizeData::Of(std::string_view kind)
{
    const auto found = std::ranges::find(sizes, kind, &EntitySizeData::kind);
    if (found != sizes.end()) return *found;
    EntitySizeData& added = sizes.emplace_back();
    added.kind = kind;
    return added;
}

EntitySizeData AllEntitiesSizeData::Find(std::string_view kind) const
{
    const auto found = std::ranges::find(sizes, kind, &EntitySizeData::kind);
    return found == sizes.end() ? EntitySizeData() : *found;
}

void AllEntitiesSizeData::UpdateTypes(const std::vector<std::string>& kinds)
{
    // Kinds that are already listed keep their values; new ones start with the defaults.
    for (const std::string& kind : kinds) Of(kind);
    std::erase_if(sizes, [&](const EntitySizeData& size) { return std::ranges::find(kinds, size.kind) == kinds.end(); });
}

std::filesystem::path MakersFiles::Folder() { return Folders::Works() / "sweets"; }
std::filesystem::path MakersFiles::Level(int index) { return Folder() / fmt::format("{}.json", index + 1); }
std::filesystem::path MakersFiles::Sizes() { return Folder() / "sizes.json"; }

static AllEntitiesSizeData Read(const std::string& text)
{
    AllEntitiesSizeData read;
    FromJson(read, ParseJson(text));
    return read;
}

/// A damaged file is kept beside the next one.
static std::optional<AllEntitiesSizeData> MakersOwn()
{
    const std::filesystem::path file = MakersFiles::Sizes();
    if (!std::filesystem::exists(file)) return std::nullopt;
    if (auto read = Guard([&] { return std::optional(Read(ReadFile(file))); })) return read;
    // With an error code, rename does not throw, so a file that cannot be moved still leads to the
    // shipped sizes.
    std::error_code error;
    std::filesystem::rename(file, file.string() + ".damaged", error);
    Q7NLogger::LogWarning("{} cannot be read: the sizes that ship with the game are in force", file.string());
    return std::nullopt;
}

AllEntitiesSizeData& SizeDataLoader::Cached()
{
    // Read once, at the first call. It is not destroyed at exit, so references from Data() hold
    // until the end.
    [[clang::no_destroy]] static AllEntitiesSizeData data = GuardOr(AllEntitiesSizeData(), []
    {
        if (const auto own = MakersOwn()) return *own;
        const std::string text = Resources::ReadText("Match3DAllEntitiesSizeData");
        return Assertion::Check(!text.empty(), "(InitializeMatch3D) loadedSizeData is null") ? Read(text) : AllEntitiesSizeData();
    });
    return data;
}

const AllEntitiesSizeData& SizeDataLoader::Data() { return Cached(); }

void SizeDataLoader::Save(const AllEntitiesSizeData& data)
{
    std::filesystem::create_directories(MakersFiles::Folder());
    WriteFile(MakersFiles::Sizes(), WriteJson(ToJson(data)));
    // Last, so that a failed write leaves the sizes in force untouched.
    Cached() = data;
}

}
