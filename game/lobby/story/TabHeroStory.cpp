/*
 * Fills a table with one card for each episode and a closing card after them, and offers quick
 * ways to its ends. Initialize hangs the handlers on the table, and OnWillLoad then has it rebuilt
 * through them and moved to the newest unlocked episode. Scrolling shows the end buttons, and a
 * delayed call hides them again. UnInitialize takes the handlers off, so the table gets no cards
 * from this tab until Initialize has run again.
 */
#include "game/lobby/story/TabHeroStory.h"

#include "game/levels/PlayerInfo.h"
#include "game/lobby/story/HeroStoryTabItem.h"
#include "game/Prelude.h"
#include "ui_framework/pools/Pool.h"

using Q7NModule::VQPool::Pool;

REGISTER(TabHeroStory)

void TabHeroStory::Initialize(Q7NModule::TabSwiper& parent)
{
    Tab::Initialize(parent);
    tableView->OnGetTotalCellItemCount = TableViewOnGetTotalCellItemCount;
    tableView->OnGetCellItemSize = [](int) { return Vector2(680, 380); };
    tableView->OnGetCellItem = [this](int index) { return TableViewOnGetCellItem(index); };
    // Cards come from the pool in TableViewOnGetCellItem, so they go back to it here.
    tableView->OnReleaseCellItem = [](Node& card) { Pool::AbandonImmediate(card); };
    tableView->OnScrolling = [this](Vector2) { UpdateButtonActivation(); };
}

void TabHeroStory::UnInitialize()
{
    // Two of these handlers capture this tab, as does the delayed call, so none may outlive it.
    tableView->OnGetTotalCellItemCount = {};
    tableView->OnGetCellItemSize = {};
    tableView->OnGetCellItem = {};
    tableView->OnReleaseCellItem = {};
    tableView->OnScrolling = {};
    inactiveTopBottomAction.Stop();
}

void TabHeroStory::OnWillLoad()
{
    Tab::OnWillLoad();
    tableView->RefreshAll();
    MoveToCurrent();
    // Comes last, so that the tab opens without the buttons even if the move has reported
    // scrolling.
    HideButtons();
}

void TabHeroStory::OnDidUnload()
{
    Tab::OnDidUnload();
    tableView->ClearAllCells();
}

int TabHeroStory::TableViewOnGetTotalCellItemCount() { return HeroStoryDataContainer::ItemCount() + 1; }

Ptr<Node> TabHeroStory::TableViewOnGetCellItem(int index)
{
    // The closing card sits one past the last episode: with 12 episodes there are 13 cells, and
    // cell 12 is this one.
    const bool isLast = index == HeroStoryDataContainer::ItemCount();
    const Ptr<Node> card = Pool::GetItem(isLast ? "HeroStoryTabLastItem" : "HeroStoryTabItem", tableView->Content());
    // A missing card, or one without the interface, is handed to the table as it is.
    if (IHeroStoryTabItem* const item = card ? card->Get<IHeroStoryTabItem>() : nullptr) Guard([&] { item->Initialize(index); });
    return card;
}

void TabHeroStory::MoveToCurrent()
{
    const HeroStoryDrawInfo* latest = HeroStoryDataContainer::GetLastUnlockedInfoOn(Custom::PlayerInfo::HighestClearedLevelIndex());
    if (!latest) return Q7NLogger::LogWarning("TabHeroStory.MoveToCurrent: the story has no episodes");
    // Episodes count from 1 and cells from 0, so episode 5 is cell 4. The upper bound keeps the
    // focus off the closing card.
    tableView->FocusItem(std::clamp(latest->episodeNumber - 1, 0, HeroStoryDataContainer::ItemCount() - 1), 0.5f, 0);
}

void TabHeroStory::UpdateButtonActivation()
{
    // The offset is 0 at the bottom. With a content 5000 high, the bottom button shows above 50
    // and the top one below 5000 - 1280 - 50 = 3670.
    constexpr float ViewHeight = 1280, NearTheEnd = 50;
    const Node& content = tableView->Content();
    const float y = std::abs(content.AnchoredPosition().y);
    bottomButton->SetActive(y > NearTheEnd);
    topButton->SetActive(y < content.Size().y - ViewHeight - NearTheEnd);
    inactiveTopBottomAction = DelayedCall(1.5f, [this] { HideButtons(); }).SetUnscaled().SetTarget(*this);
}

void TabHeroStory::HideButtons()
{
    topButton->SetActive(false);
    bottomButton->SetActive(false);
}
