#include "engine/core/Patience.h"
#include "engine/core/Words.h"
#include "engine/drawing/Window.h"
#include "engine/store/Folders.h"
#include "foundation/utility/StringExtension.h"
#include "game/analytics/LogHelper.h"
#include "game/app/SwitchSceneManager.h"
#include "game/levels/LevelEpisodeData.h"
#include "game/lobby/CheatElements.h"
#include "game/play/PlayPage.h"
#include "game/ui/MessageBoxAnim.h"
#include "platform/datasets/DataSetManager.h"
#include "ui_framework/makers/FennixManager.h"

using namespace Custom;

static std::filesystem::path PictureFolder() { return Folders::Works() / "GameScreenShot"; }

/// What is on the screen, as a PNG of this name. Without a name it gets the next free number.
static void TakeScreenShot(std::string name = {})
{
    static int screenShotNumber = 0;
    const std::filesystem::path folder = PictureFolder();
    std::filesystem::create_directories(folder);
    if (name.empty())
    {
        while (std::filesystem::exists(folder / fmt::format("{}.png", screenShotNumber))) ++screenShotNumber;
        name = std::to_string(screenShotNumber);
    }
    const std::filesystem::path file = folder / (name + ".png");
    Window::Save(file);
    ++screenShotNumber;
    Q7NLogger::Log("ScreenShot Success!! {}", file.string());
}

struct ScreenShotKey
{
    DESCRIBE(ScreenShotKey, void, Take)

public:
    static void Take()
    {
        try
        {
            TakeScreenShot();
        }
        catch (const std::exception& failure) // a full disk
        {
            MessageBoxAnim::ShowText(fmt::format("There is no picture: {}", failure.what()), 4000, 1);
        }
    }
};
REGISTER(ScreenShotKey, {"HotKey", "Take", "LeftControl+P: 스크린샷 찍기 / take a picture"})

/// A level that does not open has no picture: it would show another one under this one's number. The last one leads back to the lobby.
static Task<> TakeScreenShots(Generator<int> levels, Cancellation::Token token)
{
    int count = 0;
    const auto isLoading = [] { return SwitchSceneManager::OnLoading || SwitchSceneManager::ShownPage() == PageType::Play; };
    for (const int level : levels)
    {
        const Ref<PlayPageParam> param = PlayPageParam::Of(LevelPlayMode::Normal, level, DataSetManager::GetPostfix());
        if (!param)
        {
            LogHelper::SendAssertLog("PlayPage.ShowLevel", "PlayPage levelBytes is null");
            continue;
        }
        param->isScreenShot = true;
        CurrentGameData::Reset();
        SwitchSceneManager::SwitchPage<PlayPage>(param);
        const auto isShown = [&param]
        {
            const auto page = Q7NModule::Thimbrel::PageManager::CurrentPage().As<PlayPage>();
            return page && page->IsLevelLoaded() && CurrentGameData::Level().param == param && !SwitchSceneManager::OnLoading;
        };
        co_await AtMost(20, [&] { return isShown() || !isLoading(); }, token); // the game leaves the page of a level that it cannot load
        co_await Frame.Delay(0.3, token);
        if (isShown()) count += Guard([&] { return TakeScreenShot(std::to_string(level)), 1; });
        else Q7NLogger::LogWarning("there is no picture of level {}: it does not open", level);
    }
    SwitchSceneManager::SwitchPage(PageType::Level);
    co_await Frame.Until([] { return !SwitchSceneManager::OnLoading; }, token);
    MessageBoxAnim::ShowText(fmt::format("{} pictures are in {}", count, PictureFolder().string()), 4000, 1);
}

static const decltype(CheatElements::Strip)::Entry takesPictures(CheatElements::Strip, 43, []
{
    return CheatElements::StripButton{"Pictures", [](const std::string& query)
    {
        static Cancellation run; // a new one ends it
        run.Renew();
        if (IsBlank(query))
        {
            Q7NLogger::LogError("레벨 쿼리문을 입력해주세요.");
            MessageBoxAnim::ShowText("Which levels? As in 1-20", 2000, 1);
            return;
        }
        // an open range ends with the levels, or it would go on for ever
        TakeScreenShots(Q7NModule::Utility::QueryToIndices(query, 1, LevelEpisodeData::MaxLevel()), run.GetToken()).Start();
    }};
});
