#include "game/app/SwitchSceneManager.h"
#include "game/play/CustomPlayGameController.h"
#include "game/play/PlayPage.h"
#include "ui_framework/pages/PageManager.h"
#include "ui_framework/pools/Pool.h"

namespace Custom
{

/// What testers do to the level on the screen.
struct LevelKeys
{
    DESCRIBE(LevelKeys, void, ClearGame, FailGame, ReplayGame, GoToLevelEditor, EditMoveCountAs5, ClearPool)

public:
    static void ClearGame() { Do(&PlayPage::ClearGame); }
    static void FailGame() { Do(&PlayPage::FailGame); }
    static void ReplayGame() { Do(&PlayPage::ReplayGame); }
    static void GoToLevelEditor() // the level is given up
    {
        const auto level = Q7NModule::Thimbrel::PageManager::CurrentPage().As<PlayPage>();
        if (!level || SwitchSceneManager::OnLoading) return;
        const bool leadsBack = CurrentGameData::Level().param->fromEdit;
        level->GoToLevelPageForce();
        if (!leadsBack) SwitchSceneManager::SwitchPage(PageType::Edit);
    }
    static void EditMoveCountAs5()
    {
        if (const Ptr<PlayGameController> controller = CurrentGameData::PlayController()) controller->SetAllowedMove(5);
    }
    static void ClearPool() { Q7NModule::VQPool::Pool::ClearPool(); }

private:
    static void Do(void (PlayPage::*action)())
    {
        if (const auto page = Q7NModule::Thimbrel::PageManager::CurrentPage().As<PlayPage>()) ((*page).*action)();
    }
};

REGISTER(LevelKeys, {"HotKey", "ClearGame", "C: 현재 레벨 클리어"}, {"HotKey", "FailGame", "F: 현재 레벨 실패"},
         {"HotKey", "ReplayGame", "R: 현재 레벨 재시작"}, {"HotKey", "GoToLevelEditor", "E: 레벨에디터로 진입합니다."},
         {"HotKey", "EditMoveCountAs5", "M: 무브 수 5개로 변경"}, {"HotKey", "ClearPool", "LeftAlt+C: 풀클리어"})

}
