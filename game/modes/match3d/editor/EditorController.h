#pragma once

#include "game/modes/match3d/Level.h"

namespace Custom::Match3D
{

/// A box of sweets that is being packed. Sweets come and go in threes; a goal wants all of a kind.
class EditorController
{
public:
    static constexpr int Step = 3;

    static std::vector<std::string> Catalogue(); // all kinds, by name

    int LevelIndex() const { return levelIndex; } // from 0
    const Level& Edited() const { return level; }
    Level& Edited() { return level; }
    bool IsModified() const;

    static int Nearest(int index); // of the levels that there are
    void Load(int index); // or the nearest. Throws when its file is damaged, and then nothing has changed
    void NewLevel(); // after the last one
    void Save(); // throws when it cannot be written

    // ---- what is in the box
    bool Contains(std::string_view kind) const { return CountOf(kind) > 0; }
    int CountOf(std::string_view kind) const;
    void AddBoard(const std::string& kind); // the first three
    void RemoveBoard(const std::string& kind); // as a goal too
    void PlusCount(const std::string& kind);
    void MinusCount(const std::string& kind); // the last three take the kind with them
    int FrontCountOf(std::string_view kind) const;
    void InputFrontCount(const std::string& kind, int count);

    // ---- what is to be collected
    bool ContainsMission(std::string_view kind) const;
    void ToggleMission(const std::string& kind, bool isMission);

private:
    void SetCount(const std::string& kind, int count);

    int levelIndex = 0;
    Level level;
    std::string saved; // its text as it was loaded or saved last
};

}
