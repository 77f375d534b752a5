/*
 * Lets a tester win, lose, restart or leave the level at hand, change its moves and look after the
 * pools, by keys and by cheat buttons. The keys call methods of LevelKeys, which look up the
 * current page at the press and do nothing if it is not a PlayPage. The buttons for winning and
 * losing go another way, through the view of the game, while both ways of clearing the pool end in
 * the same call.
 */
#include "game/app/SwitchSceneManager.h"
#include "game/lobby/CheatElements.h"
#include "game/play/CustomPlayGameController.h"
#include "game/play/PlayPage.h"
#include "game/ui/MessageBoxAnim.h"
#include "game/views/play/CustomPlayGameView.h"
#include "ui_framework/makers/CheatManager.h"
#include "ui_framework/makers/HotKeys.h"
#include "ui_framework/pages/PageManager.h"
#include "ui_framework/pools/Pool.h"
#include "ui_framework/popups/PopupManager.h"

namespace Custom
{

using Q7NModule::Fennix::CheatManager, Q7NModule::HotKeyView::HotKeyHelper, Q7NModule::VQPool::Pool;

/// What testers do to the level that they play, by its keys.
class LevelKeys final : public Component
{
    DESCRIBE(LevelKeys, Component, ClearGame, FailGame, ReplayGame, GoToLevelEditor, EditMoveCountAs5, ClearPool)

public:
    void ClearGame() { Do(&PlayPage::ClearGame); }
    void FailGame() { Do(&PlayPage::FailGame); }
    void ReplayGame() { Do(&PlayPage::ReplayGame); }
    void GoToLevelEditor() // the level is given up
    {
        const auto level = Q7NModule::Thimbrel::PageManager::CurrentPage().As<PlayPage>();
        // Leaving while a page is loading or a popup is changing would start a second change in
        // the midst of the first, so the key is ignored then.
        if (!level || SwitchSceneManager::OnLoading || Q7NModule::Thimbrel::PopupManager::IsChanging()) return;
        // Asked before the level is left, as the answer belongs to the current level's param. If
        // it is true, the page is not switched here as well.
        const bool leadsBack = CurrentGameData::Level().param->LeadsToEditor();
        level->GoToLevelPageForce();
        if (!leadsBack) SwitchSceneManager::SwitchPage(PageType::Edit);
    }
    void EditMoveCountAs5()
    {
        const auto page = Q7NModule::Thimbrel::PageManager::CurrentPage().As<PlayPage>();
        // The page can be there without a controller, so both are tested.
        if (page && page->Controller()) page->Controller()->SetAllowedMove(5);
    }
    void ClearPool() { Pool::Clear(); }

protected:
    // The bindings refer to this component, so they have to be taken back when it is disabled.
    void OnEnabled() override { HotKeyHelper::AddKeyBindings(*this); }
    void OnDisabled() override { HotKeyHelper::RemoveKeyBindings(*this); }

private:
    static void Do(void (PlayPage::*action)())
    {
        if (const auto page = Q7NModule::Thimbrel::PageManager::CurrentPage().As<PlayPage>()) ((*page).*action)();
    }
};

// The second text of an entry is the name of a method above. Whoever renames a method has to
// change it here too.
REGISTER(LevelKeys, {"HotKey", "ClearGame", "C: 현재 레벨 클리어 / win this level"},
         {"HotKey", "FailGame", "F: 현재 레벨 실패 / lose this level"},
         {"HotKey", "ReplayGame", "R: 현재 레벨 재시작 / begin this level again"},
         {"HotKey", "GoToLevelEditor", "E: 레벨에디터로 진입합니다. / to the level editor"},
         {"HotKey", "EditMoveCountAs5", "M: 무브 수 5개로 변경 / 5 moves are left"},
         {"HotKey", "ClearPool", "LeftAlt+C: 풀클리어 / empty the pools"})

static void ShowPoolCount()
{
    const size_t count = Pool::GetUsingItems().size();
    MessageBoxAnim::ShowText(fmt::format("{} in use", count), 1000, 1);
}

/// As the board itself ends it, on the player's turn: without a bonus for the moves that are left.
static auto EndsTheLevel(const char* name, void (CustomPlayGameView::*end)())
{
    return CheatManager::On<PlayPage>({name, [end]
    {
        // ClearTheView is asked last, because it acts on the screen as well as answering: without
        // a view or a controller nothing is touched, and if it says no, the level goes on.
        const auto view = CurrentGameData::View<CustomPlayGameView>();
        if (view && view->Controller() && CheatElements::ClearTheView()) ((*view).*end)();
    }});
}

static const ListEntry winsTheLevel(CheatManager::Beside, 28, EndsTheLevel("Win the level", &CustomPlayGameView::OnPointerDownStar));
static const ListEntry losesTheLevel(CheatManager::Beside, 29, EndsTheLevel("Lose the level", &CustomPlayGameView::OnPointerDownFail));
static const ListEntry showsThePool(CheatManager::Beside, 30, CheatManager::On<PlayPage>({"Show Pool Count", ShowPoolCount}));
static const ListEntry clearsThePool(CheatManager::Beside, 31, CheatManager::On<PlayPage>({"Clear Pool", [] { Pool::Clear(); }}));

}
