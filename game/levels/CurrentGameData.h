#pragma once

#include "game/levels/LevelPlay.h"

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
    virtual void ReplayGame() = 0; // from its beginning
    virtual void PlayLevelOf(Ref<PlayPageParam> param) = 0; // on the same page
    virtual bool IsGameEnd() const = 0;
    virtual bool IsRestorable(const IPlayGameController& board) const { return false; } // its level goes on after the program's end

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

/// The level that is played or edited now, for all who have no way to its page. The page fills it and owns the board that it names.
class CurrentGameData
{
public:
    /// The level is there, and so is its view.
    static bool IsInitialized() { return isInitialized; }

    /// As one of its classes; null when there is none or it is another.
    template <class T = IGameController> static Ptr<T> Controller() { return dynamic_cast<T*>(controller.IfAlive()); }
    template <class T = IPlayGameView> static Ptr<T> View() { return dynamic_cast<T*>(view.IfAlive()); }
    static Ptr<PlayGameController> PlayController();
    static Ptr<IGameInitializer> Initializer();

    // ---- the play that is on, or the last one: its level, its kind, and what features keep for as long

    /// Begins with an empty one, for a board that no page plays.
    static void Begin(Ref<PlayPageParam> level);
    static void End() { Begin(nullptr); }
    static LevelPlay& Level();
    static Ptr<PlayPageParam> PlayParam() { return Level().param; }
    static const LevelKind& Kind() { return Level().kind; }
    template <class T> static T& Part() { return Level().Part<T>(); }

    // These outlast the level.
    static inline int EnterCount = 0; // levels that were entered since the program started
    static int& LevelIndex(); // at first the highest that the player has tried
    [[clang::no_destroy]] static inline Weak<IPlaySceneHandler> PlaySceneHandler;
    static inline bool IsProcessingScreenShot = false, IsProcessingSolver = false;

    /// Not while a solver plays, a picture is taken or an interrupted level goes on.
    static bool CanShowStartAnim();

    /// Ends when the level's view can be used.
    static Task<> InitOnPlay(Ref<PlayGameController> controller);
    static void InitOnEdit(IGameController& controller);
    static void Reset();
    class OtherBoard;
    class OtherLevel;

private:
    [[clang::no_destroy]] static inline Weak<IGameController> controller;
    [[clang::no_destroy]] static inline Weak<IPlayGameView> view;
    [[clang::no_destroy]] static inline Weak<IGameInitializer> initializer;
    [[clang::no_destroy]] static inline Ref<LevelPlay> level;
    static inline bool isInitialized = false;
};

/// While it lives, another board is taken for the current level's, for whoever reads a level beside the one that is played or edited.
class CurrentGameData::OtherBoard
{
public:
    explicit OtherBoard(IGameController& board) { InitOnEdit(board); }
    OtherBoard(const OtherBoard&) = delete;
    OtherBoard& operator=(const OtherBoard&) = delete;
    ~OtherBoard()
    {
        controller = formerController;
        view = formerView;
        initializer = formerInitializer;
        isInitialized = wasInitialized;
    }

private:
    const Weak<IGameController> formerController = controller;
    const Weak<IPlayGameView> formerView = view;
    const Weak<IGameInitializer> formerInitializer = initializer;
    const bool wasInitialized = isInitialized;
};

/// While it lives, another level is taken for the played one, with all that features keep for as long: for who plays one unseen.
class CurrentGameData::OtherLevel
{
public:
    explicit OtherLevel(Ref<PlayPageParam> param)
    {
        Begin(std::move(param));
        own = level;
    }
    OtherLevel(const OtherLevel&) = delete;
    OtherLevel& operator=(const OtherLevel&) = delete;
    ~OtherLevel()
    {
        if (level.Get() != own.Get()) return; // meanwhile the player has begun one
        level = former;
        LevelIndex() = formerIndex;
    }

private:
    const Ref<LevelPlay> former = level;
    const int formerIndex = LevelIndex();
    Ref<LevelPlay> own;
};

}
