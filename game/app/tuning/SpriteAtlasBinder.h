#pragma once

#include "engine/core/Describe.h"

namespace Optimization
{

struct SpriteAtlasBindingInfo
{
    std::string atlasName; // of one that was bound on request: with "_SD" where that was chosen
    bool isSd = false;
};

/// Decides, once for each atlas, whether its art is drawn in full resolution or in half of it (SD), as weak devices need it. An atlas is a
/// folder below assets/art, or the folders that assets/SpriteAtlases.json lists under one name.
class SpriteAtlasBinder
{
public:
    NAMED_MEMBER_ENUM(AtlasType, UiAtlas, UiAtlasHq, PieceAtlas, PermanentPieceAtlas, TextEffectAtlas, CharacterGreen, CharacterRainbow,
                      VizudAzere, CharacterBoosterSelector, ChristmasEvent, ChristmasPass, DailyEvent, EventTab, GoldenPass, LevelScene,
                      MarshmallowCup, SeasonPassCommon, ZurIvore, UltimateSundae, Events, MarshmallowCupTrophy, TeamBadge, ValentinePass)
    struct AtlasInfo
    {
        std::string name;
        bool loadedAhead = false;
    };
    static AtlasInfo GetAtlasInfo(AtlasType atlasType);

    /// At the start: binds the core atlases, and from then on each other one when its first sprite is drawn.
    static void CacheAtlas();
    static bool IsInitialized() { return isInitialized; }

    /// The callback is not called for an atlas that does not exist; that is said once.
    static void RequestLateBindingAtlas(const std::string& spriteAtlasName,
                                        const std::function<void(const SpriteAtlasBindingInfo&)>& callback);
    static std::optional<SpriteAtlasBindingInfo> CreateSpriteAtlasBindingInfo(const std::string& atlasName);

    // Testers' switches, for atlases that are not bound yet. SD wins.
    static bool ForceHdByTest();
    static bool ForceSdByTest();
    static void SetForceHdByTest(bool value);
    static void SetForceSdByTest(bool value);

private:
    static inline std::map<std::string, std::optional<SpriteAtlasBindingInfo>> BindingInfos;
    static inline bool isInitialized = false;
};

}
