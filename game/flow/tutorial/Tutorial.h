#pragma once

#include "engine/core/Vector.h"
#include "game/data/BoosterType.h"
#include "game/flow/tutorial/TutorialData.h"
#include "game/Prelude.h"

/// Something that a step of a lesson lights up.
struct MaskInfo
{
    enum class Kind { TileInteractable, TileNotInteractable, TileSide, BoosterActive, BoosterNotActive, Mission };
    enum class Side { Up, Right, Down, Left };

    Kind kind = Kind::Mission;
    std::vector<TutorialCell> maskedTileCoords;
    BoosterType boosterType = BoosterType::NONE;
    Side side = Side::Up;

    bool IsBoard() const { return kind <= Kind::TileSide; }
    bool IsBooster() const { return kind == Kind::BoosterActive || kind == Kind::BoosterNotActive; }
    bool Holds(TutorialCell cell) const { return std::ranges::count(maskedTileCoords, cell) > 0; }
};

/// The hand or arrow: at a booster's button, else at a cell, else at a place of the world.
struct TutorialAnimInfo
{
    TutorialInfoData::TutoAnimType animType{};
    std::optional<TutorialCell> cell;
    BoosterType boosterType = BoosterType::NONE;
    Vector3 animRootPos;
};

/// One step.
struct TutorialInfo
{
    using TextPos = TutorialInfoData::TextPos;
    using TutorialTrigger = TutorialInfoData::TutorialTrigger;

    /// A trigger that does not suit the first mask gives way to one that does.
    TutorialInfo(std::string description, TutorialTrigger continueTrigger, TextPos textPos,
                 std::optional<TutorialAnimInfo> tutorialAnimInfo, std::vector<MaskInfo> maskInfos);
    /// The trigger follows from the first mask.
    TutorialInfo(std::string description, TextPos textPos, std::optional<TutorialAnimInfo> tutorialAnimInfo,
                 std::vector<MaskInfo> maskInfos);

    // The first of its sort, or null.
    const MaskInfo* Mask(MaskInfo::Kind kind) const;
    const MaskInfo* BoardMask() const;
    const MaskInfo* BoosterMask() const;

    std::string description;
    std::vector<MaskInfo> maskInfos;
    TextPos textPos;
    std::optional<TutorialAnimInfo> tutorialAnimInfo;
    TutorialTrigger continueTrigger;
    std::function<void()> onPhaseEnter, onPhaseExit;
};

/// The lesson of one level.
struct Tutorial : Object
{
    using Type = TutorialData::Type;

    Tutorial(int levelIndex, Type type, std::vector<TutorialInfo> tutorialInfos)
        : levelIndex(levelIndex), type(type), tutorialInfos(std::move(tutorialInfos))
    {}

    int levelIndex;
    Type type;
    std::vector<TutorialInfo> tutorialInfos;
};

struct TutorialConverter
{
    static TutorialInfo ConvertData2Info(const TutorialInfoData& data);
    static TutorialInfoData ConvertInfo2Data(const TutorialInfo& info);
};
