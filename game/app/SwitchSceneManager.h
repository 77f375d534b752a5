#pragma once

#include "engine/animation/Tween.h"
#include "engine/core/OrderedList.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Image.h"
#include "game/app/loading/LoadingScreens.h"
#include "game/app/PageRoute.h"
#include "game/levels/LevelPageParameters.h"
#include "ui_framework/pages/PageController.h"
#include "ui_framework/SingletonComponent.h"

/// Takes the player from page to page, behind a loading screen:
///     SwitchSceneManager::SwitchPage<PlayPage>(level);
/// One switch runs at a time. The last that is asked for meanwhile follows it, unless it only repeats the way that is being gone. Where
/// a page cannot be entered the player comes to the lobby. An editor with unsaved work is left only after it was asked.
class SwitchSceneManager final : public SingletonComponent<SwitchSceneManager>
{
    DESCRIBE(SwitchSceneManager, Component, splashRoot, splashProgressBar, loadingPageRoot, loadingSceneCamera)

public:
    using Action = std::function<void()>;

    static inline Handlers<PageRoute(), PageType> Pages;
    static inline OrderedList<void()> BeforeFirstPage, Leaving; // the second on the way from any page
    static std::string GetPageName(PageType pageType) { return RouteOf(pageType).pageName; }
    static std::string GetSceneName(PageType pageType) { return RouteOf(pageType).sceneName; }

    /// The action runs when the page is entered. The page that is shown already is refreshed instead; that, and a switch into or out of a
    /// scene of its own, take no action and no least time.
    template <class P> static void SwitchPage(typename P::ParameterType param = std::nullopt, Action action = {}, float minLoadingTime = 0)
    {
        Ask({TypeOf(P::DescribedName), std::move(param), std::move(action), minLoadingTime});
    }
    /// By its type, where the class is not known here. The parameter must be the page's own, or none.
    static void SwitchPage(PageType pageType, std::any param = {}) { Ask({pageType, std::move(param)}); }

    static inline bool OnLoading = false; // until the loading screen is gone
    static inline bool OnLoadingBeforeWait = false; // until the new page is in place
    static inline int SwitchSceneCount = 0;
    static inline PageType CurrentPage = PageType::None; // a switch into or out of a scene of its own leaves it as it is
    static PageType ShownPage(); // that which stands on the screen, however it came there
    static bool IsInLobby() { return ShownPage() == PageType::Level; }
    static bool IsAwayFromLobby(); // in a level or at an event, for who knows how long, or on the way there
    static Camera* MainCamera() { return Camera::Main(); }

    /// What the lobby was handed last, if ever anything.
    [[clang::no_destroy]] static inline std::optional<LevelPageParameters> levelPageParameters;

    /// True until the game has opened its very first page.
    static bool IsFirstLoading();
    static void SetFirstLoading(bool value);

protected:
    void Init() override;
    void OnStarted() override;

private:
    struct Request
    {
        PageType to;
        std::any param;
        Action action;
        float minLoadingTime = 0;
    };

    static PageRoute RouteOf(PageType pageType) { return Pages.Call(pageType).value_or(PageRoute()); }
    static PageType TypeOf(std::string_view pageName);

    static void Ask(Request request);
    Task<> Go(Request request);
    Task<> Run(PageType to, std::function<Task<>()> steps);
    Task<> Switch(Request request);
    Task<> SwitchPageInternal(Request request);
    Task<> RefreshPageWithLoadingScreen(Request request);
    static Task<> ClearCurrentPage();
    static Task<> EnterOrFallBack(Request request);
    static Task<bool> Enter(Request request);
    static Task<bool> WaitUntilReady(PageType pageType);
    static Task<> FallBack(PageType failed);

    // ---- the start
    static Request FirstPage();
    Task<> SwitchSceneWithSplash(Request first);

    // ---- pages with scenes of their own
    Task<> SwitchPageWithMatch3D(Request request);
    static Task<> UnLoadPage();
    Task<> LoadSceneAsync(PageType pageType);
    static Task<bool> LoadPage(Request request);

    Weak<Node> splashRoot, loadingSceneCamera;
    Weak<Image> splashProgressBar;
    Weak<LoadingScreens> loadingPageRoot;
    AnimationSlot progressFill;
    Ref<Q7NModule::Thimbrel::PagePoolController> pagePoolController;

    std::optional<PageType> goingTo;
    std::optional<Request> next;
};
