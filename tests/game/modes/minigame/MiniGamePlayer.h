#pragma once

#include "engine/drawing/Camera.h"
#include "game/modes/minigame/MiniGamePage.h"
#include "tests/GameTest.h"
#include "ui_framework/pages/PageManager.h"

/// Plays the mini game on the screen, in a script of a GameTest.
struct MiniGamePlayer
{
    static MiniGamePage& Page() { return *Q7NModule::Thimbrel::PageManager::CurrentPage().As<MiniGamePage>(); }
    static bool IsReady()
    {
        return Page().GameView().IsInitialized() && Page().Controller()->GetCurrentStateIndex() == Gildrake::GameStateIndex::READY;
    }
    static void MoveByHand(const Gildrake::IInteraction& move)
    {
        const auto onScreen = [](const Gildrake::Tile* tile)
        { return Engine::Camera::Main()->WorldToScreen(Page().GameView().GetTileView(*tile)->GetNode().Position()); };
        const std::vector<Gildrake::Tile*> tiles = move.InputTiles();
        GameTest::Drag(onScreen(tiles.front()), onScreen(tiles.back()), 1);
    }
    /// By the moves that the hint would show, with all the time in the world. The moves that it took.
    static int PlayUntil(const std::function<bool()>& isDone)
    {
        int moves = 0;
        for (; !isDone() && moves < 150; ++moves)
        {
            GameTest::WaitUntil([&] { return isDone() || IsReady(); });
            if (isDone()) break;
            Page().Controller()->AddSeconds(30 - Page().Controller()->SecondsLeft());
            const Engine::Ref<Gildrake::IInteraction> best = Page().Controller()->GetBestInteraction();
            Page().Controller()->HandleUserInput(best->InputTiles());
            GameTest::Step(5);
        }
        return moves;
    }
};
