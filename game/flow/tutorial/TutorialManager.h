#pragma once

#include "engine/drawing/Sprite.h"
#include "engine/resources/Resources.h"
#include "game/data/SavedValue.h"
#include "game/flow/tutorial/Tutorial.h"
#include "game/ui/tutorial/ILesson.h"

/// The lessons of the levels: which there are, which is due, and what the player may touch in the one that TutorialPopup shows.
class TutorialManager
{
public:
    static constexpr const char *DefaultTutorialName = "TutorialDataMaster", *TutorialPathRoot = "Assets/Data/binary/Tutorial",
                                *TutorialClearCheckKey = "LAST_CLEARED_TUTORIAL_INDEX";

    /// Developers and tests see each lesson again, or none.
    enum class Showing { Once, Always, Never };
    static inline Showing showing = Showing::Once;

    // ---- the file of the data set

    static void LoadTutorials();
    static void LoadTutorials(const std::string& postfix);
    static Ref<TextAsset> LoadTutorialAsset(const std::string& fileName, bool useLocalForce);
    static void CacheTutorialIfNeed();
    static void ClearCache(); // in test builds
    static const std::vector<Ref<Tutorial>>& GetTutorialList();
    static Ref<Tutorial> GetTutorial(int levelIndex, Tutorial::Type type);
    static Ref<Tutorial> GetTutorialOnEditor(const std::string& postfix, int levelIndex, Tutorial::Type type);
    static int GetTutorialId(const Tutorial& tutorial); // -1 for one that is not in the list
    static std::string GetDescriptionKey(std::string_view dataset, int levelIndex, int stepIndex, Tutorial::Type type);

    // ---- what the player has seen

    static bool CanShowTutorial(int levelIndex, Tutorial::Type type);
    static bool DidTutorialCleared(const Tutorial& tutorial);
    static void SetTutorialCleared(const Tutorial& tutorial);
    static void DeleteTutorialClearData(int levelIndex);
    static ValueAt<bool> IsCleared(Tutorial::Type type, int levelIndex);

    // ---- while one is shown

    static bool IsShowing() { return ILesson::IsShowing(); }
    static bool CanClickTile(TutorialCell cell);
    static bool CanClickBooster(BoosterType booster);

    // ---- pictures of the visible board in which a mask's cells are painted; empty without a board

    static Task<> CacheBoardMaskAsync(int levelIndex);
    static Ref<Sprite> GetTutorialBoardMask(int levelIndex, int stepIndex, const MaskInfo& boardMaskInfo);
    static Ref<Texture> CreateGameMask(const MaskInfo& boardMaskInfo);
    static void ReleaseBoardMaskCache(); // a picture is freed with its last user

private:
    static Ref<Tutorial> FindCached(int levelIndex, Tutorial::Type type);

    [[clang::no_destroy]] static inline std::string cachedPostfix;
    [[clang::no_destroy]] static inline std::vector<Ref<Tutorial>> cachedTutorials;
    [[clang::no_destroy]] static inline std::map<std::pair<int, int>, Ref<Sprite>> BoardMaskSprites; // by level and step
};
