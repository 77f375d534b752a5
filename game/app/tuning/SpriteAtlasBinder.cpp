/*
 * Chooses full or half (SD) resolution for sprite folders and remembers the choice by atlas name
 * in BindingInfos. A start step runs CacheAtlas, which settles the atlases marked loadedAhead and
 * then hands IsFolderHalved to the drawing code. From then on a folder is mapped to its atlas
 * name, and RequestLateBindingAtlas answers from the map or decides on the first request. Stored
 * answers are reused, so changing a test switch has no effect on a name already in the map.
 */
#include "game/app/tuning/SpriteAtlasBinder.h"

#include "engine/drawing/Atlas.h"
#include "foundation/utility/TimeTracker.h"
#include "game/app/Director.h"
#include "game/data/QualitySettingHandler.h"
#include "game/data/SavedValue.h"
#include "game/Prelude.h"

namespace Optimization
{

namespace
{

const ListEntry bindsTheAtlases(Director::BeforePlatform, Director::Early::Atlases, []() -> Task<>
{
    const auto tracker = Q7NModule::Utility::ANRLoggingTimeTracker::Get("LocalizationMediatorSpriteAtlasBinder.Initialize");
    co_return SpriteAtlasBinder::CacheAtlas();
});

const auto& FoldersOfAtlases()
{
    static const auto atlases = Guard([]
    {
        std::map<std::string, std::vector<std::string>> listed;
        FromJson(listed, ParseJson(Resources::ReadText("SpriteAtlases")));
        return listed;
    });
    return atlases;
}

bool IsFolderHalved(const std::string& folder)
{
    // A folder that no listed atlas claims counts as an atlas of its own name. The loop does not
    // stop at a match, so if two atlases list the folder, the last name in map order wins.
    std::string atlasName = folder;
    for (const auto& [name, folders] : FoldersOfAtlases())
        if (std::ranges::count(folders, folder) > 0) atlasName = name;
    // Stays false when the atlas does not exist, because the callback is then not called.
    bool isSd = false;
    SpriteAtlasBinder::RequestLateBindingAtlas(atlasName, [&](const SpriteAtlasBindingInfo& info) { isSd = info.isSd; });
    return isSd;
}

}

static SavedValue<bool> forcesHd{"ForceHdByTest", OnPhone}, forcesSd{"ForceSdByTest", OnPhone};
bool SpriteAtlasBinder::ForceHdByTest() { return forcesHd(); }
bool SpriteAtlasBinder::ForceSdByTest() { return forcesSd(); }
void SpriteAtlasBinder::SetForceHdByTest(bool value) { forcesHd = value; }
void SpriteAtlasBinder::SetForceSdByTest(bool value) { forcesSd = value; }

auto SpriteAtlasBinder::GetAtlasInfo(AtlasType atlasType) -> AtlasInfo
{
    switch (atlasType)
    {
    case AtlasType::UiAtlas: return {"UIAtlas_01", true};
    case AtlasType::UiAtlasHq: return {"src_UIAtlasHQ", true};
    case AtlasType::PieceAtlas: return {"src_PieceAtlas", true};
    case AtlasType::PermanentPieceAtlas: return {"src_PermanentPieceAtlas", true};
    case AtlasType::TextEffectAtlas: return {"TextEffectAtlas", true};
    case AtlasType::TeamBadge: return {"TeamBadges", true};
    case AtlasType::CharacterGreen: return {"Cha_Green"};
    case AtlasType::CharacterRainbow: return {"Cha_Rainbow"};
    // Types without a case use their enum name and are not loaded ahead. A number outside the enum
    // gives an empty name, which CreateSpriteAtlasBindingInfo refuses.
    default: return {atlasType < AtlasType::UiAtlas || atlasType > AtlasType::ValentinePass ? "" : std::string(NameOf(atlasType))};
    }
}

std::optional<SpriteAtlasBindingInfo> SpriteAtlasBinder::CreateSpriteAtlasBindingInfo(const std::string& atlasName)
{
    if (!Assertion::Check(
            !atlasName.empty(),
            "(SpriteAtlasBinder) 이 존재하지 않습니다. 아틀라스 이름을 다시 확인해보시거나 GetAtlasInfo의 switch문에 추가해주세요."))
        return std::nullopt;
    const bool isSd = ForceSdByTest() || (!ForceHdByTest() && QualitySettingHandler::IsLowSpecAndroidDevice());
    const std::string resourceName = isSd ? atlasName + "_SD" : atlasName;
    // Existence is checked under the plain name, even when SD was chosen.
    if (FoldersOfAtlases().contains(atlasName) || Sprite::HasFolder(atlasName)) return SpriteAtlasBindingInfo{resourceName, isSd};
    Q7NLogger::LogError("(SpriteAtlasBinder) {} 아틀라스를 찾을 수 없습니다. 화이트박스가 나올거에요. 체크해주세요.", resourceName);
    return std::nullopt;
}

void SpriteAtlasBinder::CacheAtlas()
{
    if (std::exchange(isInitialized, true)) return;
    for (int type = 0; type <= int(AtlasType::ValentinePass); ++type)
    {
        const auto [name, loadedAhead] = GetAtlasInfo(AtlasType(type));
        // Names that were requested earlier keep their answer. A failure is not stored here, so a
        // later request looks again.
        const auto info = loadedAhead && !BindingInfos.contains(name) ? CreateSpriteAtlasBindingInfo(name) : std::nullopt;
        if (!info) continue;
        BindingInfos[name] = {name, info->isSd};
        Q7NLogger::Log("SpriteAtlasBinder_CacheAtlas_{}_{}", info->atlasName, name);
    }
    Atlas::IsHalved = IsFolderHalved;
}

void SpriteAtlasBinder::RequestLateBindingAtlas(const std::string& spriteAtlasName,
                                                const std::function<void(const SpriteAtlasBindingInfo&)>& callback)
{
    if (!BindingInfos.contains(spriteAtlasName))
    {
        Q7NLogger::Log("## LateBindAtlas :: {}", spriteAtlasName);
        // An empty result is stored too, so further requests for a missing atlas neither search
        // nor report again.
        BindingInfos[spriteAtlasName] = CreateSpriteAtlasBindingInfo(spriteAtlasName);
    }
    if (const auto& info = BindingInfos[spriteAtlasName]) callback(*info);
}

}
