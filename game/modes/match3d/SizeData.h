#pragma once

#include "engine/core/Describe.h"
#include "game/Prelude.h"

#include <filesystem>

namespace Custom::Match3D
{

/// How a kind of sweet is drawn: as its mesh has it, times these.
struct EntitySizeData
{
    DESCRIBE_RECORD(EntitySizeData, kind, playSceneScaleRatio, oneToOneScaleRatio, rotateX, rotateY, rotateZ, slotPosX, slotPosY)
    std::string kind;
    float playSceneScaleRatio = 1; // in the heap
    float oneToOneScaleRatio = 1; // in the tray, where it can also be turned (in degrees) and moved
    float rotateX = 0, rotateY = 0, rotateZ = 0;
    float slotPosX = 0, slotPosY = 0;

    Quaternion SlotRotation() const { return Quaternion::Euler({rotateX, rotateY, rotateZ}); }
};

struct AllEntitiesSizeData
{
    DESCRIBE_RECORD(AllEntitiesSizeData, totalPlaySceneRatio, totalUIScaleRatio, sizes)
    float totalPlaySceneRatio = 1, totalUIScaleRatio = 1; // of all kinds
    std::vector<EntitySizeData> sizes; // those that are not listed are drawn as they are

    EntitySizeData& Of(std::string_view kind); // listed from then on
    EntitySizeData Find(std::string_view kind) const;
    void UpdateTypes(const std::vector<std::string>& kinds); // lists all of these, and no others
    float PlayScale(std::string_view kind) const { return totalPlaySceneRatio * Find(kind).playSceneScaleRatio; }
    /// With 1 for both ratios, a mesh is as large as a slot of the tray allows.
    float SlotScale(std::string_view kind, Vector3 mesh) const
    {
        return std::min(SlotWidth / mesh.x, SlotHeight / mesh.y) * totalUIScaleRatio * Find(kind).oneToOneScaleRatio;
    }
    static constexpr float SlotWidth = 80, SlotHeight = 88;
};

/// What makers have changed of the mode's levels and sizes lies with their other data, and counts on this machine only.
struct MakersFiles
{
    static std::filesystem::path Folder();
    static std::filesystem::path Level(int index); // from 0
    static std::filesystem::path Sizes();
};

/// The sizes that are in force: those that ship with the game, in assets/Match3DAllEntitiesSizeData.json, or the maker's own.
class SizeDataLoader
{
public:
    static const AllEntitiesSizeData& Data();
    static void Save(const AllEntitiesSizeData& data); // throws when it cannot be written, and then nothing has changed

private:
    static AllEntitiesSizeData& Cached();
};

}
