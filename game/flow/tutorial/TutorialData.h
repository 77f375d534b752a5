#pragma once

#include "engine/core/Describe.h"

// Lessons as their file has them: assets/levels/Tutorial/TutorialDataMaster.json. Enumerations are stored as numbers.

/// Column and row; row 0 is the lowest.
struct TutorialCell
{
    DESCRIBE_RECORD(TutorialCell, x, y)
    int x = 0, y = 0;
    bool operator==(const TutorialCell&) const = default;
};

struct TutorialInfoData
{
    enum class TextPos { MIDDLE, TOP_FAR, TOP_MIDDLE, TOP_CLOSE, BOTTOM_FAR, BOTTOM_MIDDLE, BOTTOM_CLOSE };
    enum class TutorialTrigger { CLICK_CONTINUE, SWAP, USE_BOOSTER, CLICK_BOOSTER, SWITCH_READY, CLICK_SKIP, TOUCH_BOARD };
    enum class TutoAnimType { HandMoveUp, HandMoveDown, HandMoveLeft, HandMoveRight, HandClick, ArrowMoveUp, ArrowMoveDown, None };
    enum class MaskType { None, Interactable, NotInteractable };

    struct BoosterMask
    {
        DESCRIBE_RECORD(BoosterMask, maskType, boosterType)
        MaskType maskType{};
        int boosterType = 0;
    };

    DESCRIBE_RECORD(TutorialInfoData, description, textPos, continueTrigger, animType, animPosition, animBoosterType, boardMaskType,
                    boardMaskCoordinates, boosterMasks, isOnMissionMask)
    std::string description; // a key of the string tables, or the text
    TextPos textPos{};
    TutorialTrigger continueTrigger{};
    TutoAnimType animType{};
    TutorialCell animPosition;
    int animBoosterType = 0; // the pointer is at this button instead
    MaskType boardMaskType{};
    std::vector<TutorialCell> boardMaskCoordinates;
    std::vector<BoosterMask> boosterMasks;
    bool isOnMissionMask = false;
};

struct TutorialData
{
    enum class Type { READY, PLAY };

    DESCRIBE_RECORD(TutorialData, levelIndex, type, infoList)
    int levelIndex = 0;
    Type type{};
    std::vector<TutorialInfoData> infoList;
};

struct TutorialDataStorage
{
    DESCRIBE_RECORD(TutorialDataStorage, boosterNames, tutorialDataList)
    std::vector<std::string> boosterNames; // the authoring tool's
    std::vector<TutorialData> tutorialDataList;
};

/// Which levels have a lesson that is not in the file; a note for those who make levels.
struct CustomTutorialSetting
{
    enum class CustomTutorialIndex { CharacterBooster, GingerBread };
    std::map<int, CustomTutorialIndex> customTutorialLevels{{5, CustomTutorialIndex::CharacterBooster},
                                                            {21, CustomTutorialIndex::GingerBread}};
};
