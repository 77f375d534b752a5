/*
 * Carries the player from page to page behind a loading screen, one switch at a time. Ask lets
 * unsaved work be settled, Go starts the switch or keeps it for later, and Run frames it with the
 * loading flags, the camera and the back key lock. Switch then chooses between refreshing the
 * page, changing it within the main scene, and loading another scene. A page that fails or takes
 * too long is given up for the lobby. OnStarted begins the first switch, which runs behind the
 * splash instead.
 */
#include "game/app/SwitchSceneManager.h"

#include "engine/core/Clock.h"
#include "engine/core/Patience.h"
#include "engine/drawing/Atlas.h"
#include "engine/drawing/Fades.h"
#include "engine/scene/Layers.h"
#include "engine/sound/AudioClip.h"
#include "foundation/utility/EnvironmentArgumentHelper.h"
#include "foundation/utility/TimeTracker.h"
#include "game/analytics/LogHelper.h"
#include "game/app/Director.h"
#include "game/app/Page.h"
#include "game/data/Define.h"
#include "game/levels/InterruptedLevel.h"
#include "game/levels/LevelEpisodeData.h"
#include "game/levels/PlayPageParam.h"
#include "game/ui/PopupUtility.h"
#include "game/ui/UnsavedWork.h"
#include "platform/core/PlatformContext.h"
#include "ui_framework/input_locks/EscapeButtonHandler.h"
#include "ui_framework/input_locks/ScreenLock.h"
#include "ui_framework/pages/PageManager.h"
#include "ui_framework/pools/Pool.h"

using Q7NModule::Thimbrel::PageManager;
using Q7NModule::Utility::ANRLoggingTimeTracker;

REGISTER(SwitchSceneManager)

/// The rest of a switch goes on whatever happens to one of these.
static void SwitchStep(const char* name, const std::function<void()>& step)
{
    const auto tracker = ANRLoggingTimeTracker::Get(fmt::format("SwitchSceneManager.{}", name));
    Guard(step);
}

/// Whether it ended well, and before the player would have given up.
static Task<bool> InTime(Task<bool> task)
{
    constexpr double patience = 20; // seconds
    // The second await fetches the task's own answer and is reached only if it ended within the
    // limit. One that overruns counts as false.
    co_return co_await EndsWithin(patience, task) && co_await task;
}

PageType SwitchSceneManager::TypeOf(std::string_view pageName)
{
    for (const PageType type : Pages.Places())
        if (GetPageName(type) == pageName) return type;
    return PageType::None;
}

PageType SwitchSceneManager::ShownPage()
{
    return PageManager::CurrentPage() ? TypeOf(PageManager::CurrentPage()->GetName()) : PageType::None;
}

/// While one page gives way to another, none is shown for some frames.
bool SwitchSceneManager::IsAwayFromLobby()
{
    const auto isElsewhere = [](PageType page) { return page != PageType::None && page != PageType::Level; };
    const PageType shown = ShownPage();
    // The destination counts as well as the page shown: with the lobby still up but a switch to
    // Play under way, the player is already away. Without a switch the shown page is simply tested
    // twice.
    if (isElsewhere(shown) || (HasInstance() && isElsewhere(Instance().goingTo.value_or(shown)))) return true;
    // With no page up, a waiting interrupted level means that the player is about to be taken into
    // it and not to the lobby.
    return shown == PageType::None && GameSave::InterruptedLevel::IsWaiting();
}

// ---- one at a time

void SwitchSceneManager::Ask(Request request)
{
    if (!Assertion::Check(HasInstance(), "SwitchSceneManager.SwitchPage: the game has not begun")) return;
    SwitchSceneManager& self = Instance();
    // During a switch the request goes straight to Go, which can only keep or drop it. Otherwise
    // unsaved work comes first, and the request is copied into the closure since the answer may
    // come later.
    if (self.goingTo) self.Go(std::move(request)).Start();
    else Custom::UnsavedWork::Leave([&self, request] { return self.Go(request); }).Start();
}

Task<> SwitchSceneManager::Go(Request request)
{
    if (!goingTo) return Run(request.to, [this, request] { return Switch(request); });
    // One request is kept at most, the latest. While going to Play, a second call for Play is
    // dropped as a double tap as long as that page is not up. A call for Level is kept, and one
    // for Edit after it takes its place. A repeat of Play once it is shown is kept too, as it may
    // carry another level.
    if (request.to != goingTo || ShownPage() == request.to) next = std::move(request);
    return Task<>::Done();
}

static void OpenMusicAhead(const PageRoute& route)
{
    [[clang::no_destroy]] static Ref<AudioClip> music; // held, or it would go with the unused assets
    if (route.Music) music = AudioClip::Named(route.Music());
}

/// However the steps end, the screen is free afterwards.
Task<> SwitchSceneManager::Run(PageType to, std::function<Task<>()> steps)
{
    // Lives as long as this coroutine, so the back key stays locked through the steps and the
    // tidying after them.
    const Q7NModule::Core::EscapeLock backKey;
    goingTo = to;
    OnLoading = OnLoadingBeforeWait = true;
    if (const auto page = PageManager::CurrentPage().As<CustomPageHandler>()) Guard([&] { page->OnSwitchBegins(); });
    loadingSceneCamera->SetActive(true);
    OpenMusicAhead(RouteOf(to));
    co_await steps();

    OnLoading = OnLoadingBeforeWait = false;
    // Has to be cleared before the kept request is asked for below; otherwise Go would take a
    // switch to be running and put the request back in the queue.
    goingTo.reset();
    // The splash stands only during the first switch; later ones find it gone.
    if (splashRoot) splashRoot->DestroyNow();
    loadingPageRoot->ReleaseLoadingObject();
    loadingSceneCamera->SetActive(false);
    // The exchange empties the slot before the new switch starts, so that a request made during
    // that one is not mistaken for this one.
    if (next) Ask(*std::exchange(next, std::nullopt));
}

Task<> SwitchSceneManager::Switch(Request request)
{
    // The active scene matters as much as the destination: a main scene page asked for from
    // another scene needs its scene loaded first.
    if (RouteOf(request.to).HasOwnScene() || Scenes::Active().Name() != PageRoute::MainScene) return SwitchPageWithMatch3D(request);
    // Both are compared, because CurrentPage is what was last entered and the page may have been
    // cleared since.
    if (request.to == CurrentPage && request.to == ShownPage()) return RefreshPageWithLoadingScreen(request);
    return SwitchPageInternal(request);
}

// ---- within the main scene

Task<> SwitchSceneManager::SwitchPageInternal(Request request)
{
    LogHelper::PageChanges = ++SwitchSceneCount;
    const double start = Frame.RealTime;
    Q7NLogger::Log("Called SwitchSceneManager.SwitchSceneAsync : {} :: 2 - ", GetPageName(request.to));
    // Parameters of another type, or an empty optional, leave the lobby's earlier ones in place.
    if (const auto* given = std::any_cast<std::optional<LevelPageParameters>>(&request.param); given && *given)
        levelPageParameters = *given;
    SwitchStep("ActivateLoadingPageRootByTheme",
               [&] { loadingPageRoot->ActivateLoadingPageRootByTheme(request.to == PageType::Level, request.to); });
    // Lets the loading screen appear before the heavy steps; the further frames between them
    // spread the load.
    co_await Frame.Next();
    if (RouteOf(request.to).needsPools) co_await Director::WarmUpPoolAsync();
    SwitchStep("PopupUtility.OnSceneChange", PopupUtility::OnSceneChange);
    co_await Frame.Next();
    SwitchStep("DataSyncMediator.UpdateData", [] { Leaving.Run(); }); // that is what takes long among them
    co_await Frame.Next();
    co_await ClearCurrentPage();
    LogHelper::SendVerboseLog(
        fmt::format("SwitchSceneManager.SwitchPageInternal.PageManager.ChangeAsync before (go to {})", NameOf(request.to)), true);
    co_await EnterOrFallBack(request);
    LogHelper::SendVerboseLog("SwitchSceneManager.SwitchPageInternal.PageManager.ChangeAsync after", true);

    OnLoadingBeforeWait = false;
    // Only what is left of the shortest loading time is waited, cut to whole milliseconds. With
    // 1.5 asked for and 0.9004 spent, 0.5996 remains and the delay is 0.599 seconds. OnLoading
    // stays true through it, while OnLoadingBeforeWait is already false.
    const double remaining = request.minLoadingTime - (Frame.RealTime - start);
    if (remaining > 0) co_await Frame.Delay(std::trunc(remaining * 1000) / 1000);
}

Task<> SwitchSceneManager::RefreshPageWithLoadingScreen(Request request)
{
    loadingPageRoot->ActivateLoadingPageRootByTheme(request.to == PageType::Level, request.to);
    // The page stays and gets the new parameter, so neither pools nor assets are cleared here.
    PageManager::Refresh(request.param);
    co_await Frame.Delay(1);
    if (!co_await WaitUntilReady(request.to)) co_await FallBack(request.to);
}

Task<> SwitchSceneManager::ClearCurrentPage()
{
    if (!PageManager::CurrentPage()) co_return;
    SwitchStep("ClearCurrentPage.PageManager.Clear", PageManager::Clear);
    SwitchStep("ClearCurrentPage.PopupUtility.CloseAll", PopupUtility::CloseAll); // what the page opened as its other popups were closed
    co_await Frame.Next();
    SwitchStep("ClearCurrentPage.Pool.Clear", [] { Q7NModule::VQPool::Pool::Clear(false, true); });
    SwitchStep("ClearCurrentPage.LevelEpisodeData.ClearSpriteCache", [] { LevelEpisodeData::ClearSpriteCache(false); });
    co_await Frame.Next();
    // Comes after the page, its popups, the pools and the sprite cache have let go, since what
    // they still hold would not count as unused.
    SwitchStep("ClearCurrentPage.Resources.UnloadUnused", Resources::UnloadUnused);
    if (Atlas::PageCount() > Atlas::UsualPages) Atlas::Clear(); // the loading screen's art comes back at once
    co_await Frame.Next();
}

static Task<bool> ChangeTo(std::string pageName, std::any param)
{
    co_await PageManager::ChangeAsync(pageName, param).OrThrow();
    // The change may end without the wanted page being up, so the name is compared as well.
    co_return PageManager::CurrentPage() && PageManager::CurrentPage()->GetName() == pageName;
}

Task<bool> SwitchSceneManager::Enter(Request request)
{
    if (!co_await InTime(ChangeTo(GetPageName(request.to), request.param))) co_return false;
    // Set before the page reports itself ready. If that fails, FallBack puts it right.
    CurrentPage = request.to;
    if (request.action) SwitchStep("OnChangeSceneComplete", request.action);
    PopupUtility::OnAfterSceneChange();
    co_return co_await WaitUntilReady(request.to);
}

Task<bool> SwitchSceneManager::WaitUntilReady(PageType pageType)
{
    const PageRoute route = RouteOf(pageType);
    // A page without such a function is ready at once.
    co_return !route.WaitUntilReady || co_await InTime(route.WaitUntilReady());
}

Task<> SwitchSceneManager::EnterOrFallBack(Request request)
{
    if (!co_await Enter(request)) co_await FallBack(request.to);
}

Task<> SwitchSceneManager::FallBack(PageType failed)
{
    Q7NLogger::LogError("SwitchSceneManager: the page {} cannot be entered", NameOf(failed));
    // The lobby is the last resort, and this is what ends the recursion. If Play fails, the lobby
    // is tried; if that fails too, FallBack(Level) returns here instead of trying again.
    if (failed == PageType::Level)
    {
        CurrentPage = ShownPage(); // a lobby that failed half-way is better than none
        co_return;
    }
    PopupUtility::OnSceneChange();
    co_await ClearCurrentPage();
    co_await EnterOrFallBack({PageType::Level});
}

// ---- the start

static SavedValue<bool> isFirstLoading{"TEMP_IS_FIRST_LOADING", OnPhone, true};

bool SwitchSceneManager::IsFirstLoading() { return isFirstLoading(); }
void SwitchSceneManager::SetFirstLoading(bool value) { isFirstLoading = value; }

void SwitchSceneManager::Init() { GetNode().SetLayerBelow(Layers::Number("Loading")); }

void SwitchSceneManager::OnStarted()
{
    Q7NLogger::Log("Called SwitchSceneManager:StartInternal()");
    Guard(LogHelper::SendLoadingTime);
    Q7NLogger::Log("SwitchSceneManager.Start");
    if (EnvironmentArgumentHelper::HasValidHandler())
    {
        // With a handler given no page is switched to at all; the handler takes over.
        splashRoot->SetActive(false); // nothing loads behind it
        return EnvironmentArgumentHelper::ActivateHandler();
    }
    // Set before the try, so that it still holds when FirstPage throws.
    Request first{PageType::Level}; // after a failure too by way of the main scene, whose camera it needs
    try
    {
        first = FirstPage();
    }
    catch (const std::exception& failure)
    {
        Q7NLogger::LogError("(SwitchSceneManager.Start) Error On Loading!!| This: {0} | Splash: {1} | LoadingPage: {2} | {3} ", IsAlive(),
                            bool(splashRoot), bool(loadingPageRoot), failure.what());
    }
    BeforeFirstPage.Run();
    Run(first.to, [this, first] { return SwitchSceneWithSplash(first); }).Start();
}

auto SwitchSceneManager::FirstPage() -> Request
{
    const bool isPlatformsFirstRun = Vorteq::PlatformContext::Instance()->isFirstRun;
    if (isPlatformsFirstRun && !IsFirstLoading())
        Q7NLogger::LogError("(SwitchSceneManager.Start) PlatformContext.isFirstRun is Wrong... {0} / {0} / {1}", isPlatformsFirstRun,
                            IsFirstLoading());
    // The platform's flag and the game's own must agree before the player is put into level 1
    // without seeing the lobby. In the editor that happens only under the test automator. Everyone
    // else goes on to the interrupted level, if one waits, or to the lobby.
    if (isPlatformsFirstRun && IsFirstLoading() && (Define::IsTestAutomator() || !Define::IsEditor()))
        return {PageType::Play, Custom::PlayPageParam::OfLevel(1)};
    if (GameSave::InterruptedLevel::IsWaiting()) return {PageType::Play, GameSave::InterruptedLevel::CreateParam()};
    return {PageType::Level};
}

Task<> SwitchSceneManager::SwitchSceneWithSplash(Request first)
{
    LogHelper::PageChanges = ++SwitchSceneCount;
    splashProgressBar->SetFill(0.7f);
    // The bar creeps from 0.7 to 0.95 over three seconds, however long the loading takes, and is
    // filled when the first page is in.
    progressFill = FillTo(*splashProgressBar, 0.95f, 3).SetEase(EaseKind::OutSine);
    Q7NLogger::Log("SwitchSceneManager.SwitchSceneWithSplash: loading {}", PageRoute::MainScene);
    co_await Scenes::Load(PageRoute::MainScene)->WhenLoaded();
    co_await ClearCurrentPage();
    if (!Director::IsSplashLoadingEnd) co_await Frame.Until([] { return Director::IsSplashLoadingEnd; });
    // Written after FirstPage has read it and the splash has finished, so a run that ends sooner
    // leaves it as it was.
    SetFirstLoading(false);
    CurrentPage = first.to;
    co_await EnterOrFallBack(first);

    progressFill.Stop();
    splashProgressBar->SetFill(1);
    // CurrentPage is read instead of first.to, because a fallback may have led to the lobby in the
    // meantime.
    if (CurrentPage == PageType::Play) co_await Frame.Delay(1);
    else co_await Frame.Next();
}

// ---- pages with scenes of their own

Task<> SwitchSceneManager::SwitchPageWithMatch3D(Request request)
{
    Q7NLogger::Log("SwitchSceneManager.SwitchPageWithMatch3D");
    const Q7NModule::Core::ScreenMultiLock lock;
    LogHelper::PageChanges = ++SwitchSceneCount;
    loadingPageRoot->EnableMatch3DLoadingView();
    co_await UnLoadPage();
    LogHelper::SendVerboseLog("SwitchSceneManager.SwitchPageWithMatch3D before", true);
    co_await LoadSceneAsync(request.to);
    co_await Frame.Next();
    // One limit covers loading, entering and getting ready together, though the wait until ready
    // inside has its own as well.
    const bool isEntered = co_await InTime(LoadPage(request));
    LogHelper::SendVerboseLog("SwitchSceneManager.SwitchPageWithMatch3D after", true);
    if (isEntered || request.to == PageType::Level) co_return;
    Q7NLogger::LogError("SwitchSceneManager: the page {} cannot be entered", NameOf(request.to));
    // Runs at most one level deep: the inner call goes to Level, for which the line above returns
    // whether it was entered or not.
    co_await SwitchPageWithMatch3D({PageType::Level});
    CurrentPage = PageType::Level;
}

Task<> SwitchSceneManager::UnLoadPage()
{
    Q7NLogger::Log("SwitchSceneManager.UnLoadPage");
    PopupUtility::OnSceneChange();
    PageManager::Clear();
    for (const PageRoute& route : Pages.Answers())
    {
        // Of the pages with scenes of their own, only those living in the scene being left are
        // unloaded.
        if (!route.HasOwnScene() || route.sceneName != Scenes::Active().Name()) continue;
        if (route.Unload) co_await route.Unload();
        PageManager::Remove(route.pageName);
    }
    Resources::UnloadUnused();
    co_await Frame.Next();
    Leaving.Run();
}

/// By way of an empty scene, so that two are never held at once.
Task<> SwitchSceneManager::LoadSceneAsync(PageType pageType)
{
    const PageRoute route = RouteOf(pageType);
    // Made when a page with its own scene is first wanted, and used again for later ones. Pages of
    // the main scene get the director's controller back.
    if (route.HasOwnScene() && !pagePoolController) pagePoolController = New<Q7NModule::Thimbrel::PagePoolController>();
    if (route.HasOwnScene()) PageManager::SetController(pagePoolController);
    else PageManager::SetController(Director::CustomPageController());
    Q7NLogger::Log("SwitchSceneManager.LoadSceneAsync");
    co_await Scenes::Load("EmptyScene")->WhenLoaded();
    co_await Scenes::Load(route.sceneName)->WhenLoaded();
}

Task<bool> SwitchSceneManager::LoadPage(Request request)
{
    Q7NLogger::Log("SwitchSceneManager.LoadPage");
    const PageRoute route = RouteOf(request.to);
    // Noted before the page's own loading, which may go on past its time limit while the player is
    // already being taken elsewhere.
    const Weak<Scene> scene = &Scenes::Active();
    if (route.Load) co_await route.Load(request.param).OrThrow();
    // If another scene is active by now, the page is not entered, as it would appear in the wrong
    // place.
    if (scene.IfAlive() != &Scenes::Active() || !co_await ChangeTo(route.pageName, request.param)) co_return false;
    co_return co_await WaitUntilReady(request.to);
}
