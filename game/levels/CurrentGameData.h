#pragma once

#include "game/levels/PlayPageParam.h"

namespace Gildrake
{
class PlayGameController;
}

namespace Custom
{

/// The page that hosts a level.
class IPlaySceneHandler
{
public:
    virtual void OnClickQuitGame() = 0;
    virtual void GoToLevelPageForce() = 0; // gives the level up
    virtual void ReplayGame() = 0;
    virtual void PlayLevelOf(Ref<PlayPageParam> param) = 0; // on the same page
    virtual bool IsGameEnd() const = 0;

protected:
    ~IPlaySceneHandler() = default;
};

/// A view that needs some frames until it can be used.
class IInitializedView
{
public:
    virtual bool IsInitialized() const = 0;

protected:
    ~IInitializedView() = default;
};

/// The level that is played or edited now, for all who have no way to its page. The page fills it and owns what it names.
class CurrentGameData
{
public:
    /// The level is there, and so is its view.
    static bool IsInitialized() { return isInitialized; }

    /// As one of its classes; null when there is none or it is another.
    template <class T = IGameController> static Ptr<T> Controller() { return dynamic_cast<T*>(controller.Get()); }
    template <class T = IPlayGameView> static Ptr<T> View() { return dynamic_cast<T*>(view.Get()); }
    static Ptr<PlayGameController> PlayController();
    static Ptr<IGameInitializer> Initializer();

    /// It saves the level so that it survives the end of the program.
    template <class T = Object> static Ptr<T> GameSaveManager() { return dynamic_cast<T*>(gameSaveManager.Get()); }

    // These outlast the level.
    static inline int EnterCount = 0; // levels that were entered since the program started
    static int& LevelIndex(); // at first the highest that the player has tried
    static inline LevelPlayMode PlayMode = LevelPlayMode::Normal;
    [[clang::no_destroy]] static inline Weak<IPlaySceneHandler> PlaySceneHandler;
    [[clang::no_destroy]] static inline Ref<PlayPageParam> PlayParam;
    static inline bool IsProcessingScreenShot = false, IsProcessingSolver = false;

    /// Not while a solver plays, a picture is taken or an interrupted level goes on.
    static bool CanShowStartAnim();

    /// Ends when the level's view can be used.
    static Task<> InitOnPlay(Ref<PlayGameController> controller, int levelIndex, LevelPlayMode playMode, Ref<Object> saver = nullptr);
    static void InitOnEdit(IGameController& controller);
    static void Reset();

private:
    [[clang::no_destroy]] static inline Weak<IGameController> controller;
    [[clang::no_destroy]] static inline Weak<IPlayGameView> view;
    [[clang::no_destroy]] static inline Weak<IGameInitializer> initializer;
    [[clang::no_destroy]] static inline Ref<Object> gameSaveManager;
    static inline bool isInitialized = false;
};

}
