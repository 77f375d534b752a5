/*
 * Puts up the screen that hides a switch of pages and takes it down again.
 * ActivateLoadingPageRootByTheme asks the entries in Choices, and one that returns true has
 * settled the matter. Entries create their screen through LoadPrefab, which replaces the one
 * before it, and ReleaseLoadingObject clears it away at the end.
 */
#include "game/app/loading/LoadingScreens.h"

#include "engine/scene/Template.h"
#include "game/app/SwitchSceneManager.h"
#include "game/levels/DynamicThemeHelper.h"
#include "game/Prelude.h"

REGISTER(LoadingScreens)

void LoadingScreens::ActivateLoadingPageRootByTheme(bool randomLoading, PageType pageType)
{
    Q7NLogger::Log("Called SwitchSceneManager:ActivateLoadingPageRootByTheme({})", randomLoading);
    GetNode().SetActive(true);
    Choices.FirstAnswer(*this, {pageType, randomLoading});
}

Ptr<Node> LoadingScreens::Show(std::string_view path, std::string_view caller)
{
    const Ptr<Node> shown = LoadPrefab(path);
    if (!shown) Q7NLogger::LogError("({}) cachedLoadingSceneGameObject is null!", caller);
    return shown;
}

Ptr<Node> LoadingScreens::LoadPrefab(std::string_view path)
{
    // Switched on here too, because Show and EnableMatch3DLoadingView are public and can be called
    // without ActivateLoadingPageRootByTheme.
    GetNode().SetActive(true);
    const Ref<Template> screen = Template::Named(path);
    // Leaves before the old screen is destroyed, so a missing template keeps the present one up.
    if (!Assertion::Check(bool(screen), "(LoadPrefab) cachedLoadingScenePrefab is null!")) return nullptr;
    if (cachedLoadingSceneObject) cachedLoadingSceneObject->DestroyNow();
    cachedLoadingSceneObject = screen->Make(GetNode());
    cachedLoadingSceneObject->SetLayerBelow(GetNode().Layer());
    return cachedLoadingSceneObject;
}

void LoadingScreens::ReleaseLoadingObject()
{
    // The screen goes first, so that it no longer holds its images when UnloadUnused looks for
    // what can be dropped.
    if (cachedLoadingSceneObject) cachedLoadingSceneObject->DestroyNow();
    GetNode().SetActive(false);
    Resources::UnloadUnused();
}

namespace
{

using Occasion = LoadingScreens::Occasion;

const char* LoadingScreenOf(DynamicThemeHelper::Theme theme)
{
    using Theme = DynamicThemeHelper::Theme;
    switch (theme)
    {
    case Theme::HardLevel: return "LoadingRoot/hardRoot";
    case Theme::SuperHardLevel: return "LoadingRoot/superHardRoot";
    case Theme::ChallengeLevel: return "LoadingRoot/challengeLevelRoot";
    case Theme::MiniGame: return "LoadingRoot/miniGameLevelRoot";
    default: return nullptr;
    }
}

const ListEntry aroundThe3DMap(LoadingScreens::Choices, LoadingScreens::Place::Page, [](LoadingScreens& screens, const Occasion& occasion)
{
    // Covers both directions, into the 3D level and out of it; the choice passes on when neither
    // page is Match3DLevel.
    if (occasion.to != PageType::Match3DLevel && SwitchSceneManager::CurrentPage != PageType::Match3DLevel) return false;
    screens.EnableMatch3DLoadingView();
    return true;
});

const ListEntry ofTheTheme(LoadingScreens::Choices, LoadingScreens::Place::Theme, [](LoadingScreens& screens, const Occasion&)
{
    const char* const path = LoadingScreenOf(DynamicThemeHelper::CurrentTheme());
    // False both for a theme without a screen of its own and for a missing template, so a later
    // entry can still answer.
    return path && screens.Show(path, "CheckLoadingByTheme");
});

}
