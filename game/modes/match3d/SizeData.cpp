#include "game/modes/match3d/SizeData.h"

#include "engine/resources/Resources.h"
#include "engine/store/Folders.h"

namespace Custom::Match3D
{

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

std::filesystem::path MakersFiles::Folder() { return Folders::Data() / "sweets"; }
std::filesystem::path MakersFiles::Level(int index) { return Folder() / fmt::format("{}.json", index + 1); }
std::filesystem::path MakersFiles::Sizes() { return Folder() / "sizes.json"; }

AllEntitiesSizeData& SizeDataLoader::Cached()
{
    [[clang::no_destroy]] static AllEntitiesSizeData data = GuardOr(AllEntitiesSizeData(), []
    {
        AllEntitiesSizeData loaded;
        const std::string text = std::filesystem::exists(MakersFiles::Sizes()) ? ReadFile(MakersFiles::Sizes())
                                                                               : Resources::ReadText("Match3DAllEntitiesSizeData");
        if (Assertion::Check(!text.empty(), "(InitializeMatch3D) loadedSizeData is null")) FromJson(loaded, ParseJson(text));
        return loaded;
    });
    return data;
}

const AllEntitiesSizeData& SizeDataLoader::Data() { return Cached(); }

void SizeDataLoader::Save(const AllEntitiesSizeData& data)
{
    std::filesystem::create_directories(MakersFiles::Folder());
    WriteFile(MakersFiles::Sizes(), WriteJson(ToJson(data)));
    Cached() = data;
}

}
