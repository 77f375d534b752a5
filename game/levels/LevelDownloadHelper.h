#pragma once

#include "engine/drawing/Texture.h"
#include "game/levels/PlayPageParam.h"
#include "game/levels/ThemeInfo.h"

namespace Custom
{

/// Finds the files of a level in the data sets, and fills controllers from them. Level numbers begin with 1. A file that is missing
/// gives null.
class LevelDownloadHelper
{
public:
    static constexpr const char *NormalEventName = "000_NORMAL", *NormalPackageName = "000_NORMAL";

    /// The data set that the player is given, and the one that the last level came from: the level's other files are taken from there.
    static std::string OriginLevelPostfix();
    static const std::string& GetCurrentLevelPostfix() { return CurrentPostfix(); }
    static void SetCurrentLevelPostfixOnEditor(const std::string& postfix); // in test builds

    static std::string GetDatasetBundleName(const std::string& dataSetPostfix);
    static std::string GetLevelDataRootDirectory(const std::string& dataSetPostfix);

    static bool HasLevel(const std::string& dataSetPostfix, int oneBasedLevelIndex, const std::string& eventName,
                         const std::string& packageName);
    /// What a data set lacks comes from the ordinary levels of the master set.
    static Ref<TextAsset> LoadDefaultLevelTextAsset(const std::string& dataSetPostfix, int oneBasedLevelIndex);
    static Ref<TextAsset> LoadCustomPathLevelTextAsset(const std::string& dataSetPostfix, int oneBasedLevelIndex,
                                                       const std::string& eventName, const std::string& packageName);

    static Ref<TextAsset> LoadLevelBinaryOrJson(const std::string& dataSetPostfix, int oneBasedLevelIndex, const std::string& eventName,
                                                const std::string& packageName)
    {
        return LoadCustomPathLevelTextAsset(dataSetPostfix, oneBasedLevelIndex, eventName, packageName);
    }

    static Ref<Texture> LoadDefaultLevelMask(const std::string& dataSetPostfix, int oneBasedLevelIndex);
    static Ref<Texture> LoadCustomLevelMask(const std::string& dataSetPostfix, int oneBasedLevelIndex, const std::string& eventName,
                                            const std::string& packageName);
    static Ref<Texture> LoadTutorialMask(const std::string& prefix, int oneBasedLevelIndex, int zeroBasedStepIndex);
    static Ref<TextAsset> LoadLevelsDifficulty(const std::string& dataSetPostfix);
    static ThemeInfo* LoadThemeInfo(); // kept once it is there

    /// Fills the controller over some frames, and has the views of its entities made. A level that fails on the way is loaded at once.
    static Task<> LoadGameData(Ref<IGameController> controller, std::string levelBytes, Cancellation::Token whileWanted = {});
    static void LoadGameDataImmediate(IGameController& controller, std::string_view levelBytes);

private:
    static std::string& CurrentPostfix();
    static Task<> LoadGradually(Ref<IGameController> controller, std::string levelBytes, Cancellation::Token whileWanted);

    [[clang::no_destroy]] static inline std::string lastLevelFile; // for messages about its content
    [[clang::no_destroy]] static inline std::optional<ThemeInfo> cachedThemeInfo;
};

}
