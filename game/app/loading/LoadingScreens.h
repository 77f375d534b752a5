#pragma once

#include "engine/core/OrderedList.h"
#include "engine/scene/Component.h"
#include "game/app/PageRoute.h"

/// Holds the screen that covers a switch of pages. Which one it is, the first of a list decides who shows any:
///     static const ListEntry cupScreen(LoadingScreens::Choices, LoadingScreens::Place::Event, [](LoadingScreens& screens, auto&)
///     { return IsRunOn() && screens.Show("LoadingRoot/MarshmallowCupRoot", "CheckMarshmallowCupLoading"); });
class LoadingScreens final : public Component
{
    DESCRIBE(LoadingScreens, Component)

public:
    struct Occasion
    {
        PageType to;
        bool randomLoading; // any tip will do
    };
    enum class Place { Page, Event, RandomTip, Theme, TipByLevel };
    static inline OrderedList<bool(LoadingScreens&, const Occasion&), Place> Choices;

    void ActivateLoadingPageRootByTheme(bool randomLoading, PageType pageType);
    void ReleaseLoadingObject();

    /// In the place of the one that is shown. Null, and said under the caller's name, when there is no such template.
    Ptr<Node> Show(std::string_view path, std::string_view caller);
    /// Made anew each time, too: one that stayed would lie below the next screen.
    void EnableMatch3DLoadingView() { LoadPrefab("Match3DLoadingPageRoot"); }

private:
    Ptr<Node> LoadPrefab(std::string_view path);

    Weak<Node> cachedLoadingSceneObject;
};
