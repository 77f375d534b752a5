#pragma once

#include "match3/model/IGameInitializer.h"

/// Turns the levels that people edit into the files that the game loads.
struct LevelPacker
{
    /// Writes each level below `from` as bytes to the same place below `to`, and copies what else lies there. What was written since
    /// it was edited, and since `newest`, is left alone. False when a file is no level; then the log says which.
    static bool Pack(Gildrake::IGameInitializer& game, const std::filesystem::path& from, const std::filesystem::path& to,
                     std::filesystem::file_time_type newest = std::filesystem::file_time_type::min());

    /// The bytes of one level. Throws for a text that is no level; the log says why, with its name.
    static std::string ToBytes(Gildrake::IGameInitializer& game, const std::string& json, const std::string& name);

    /// Makes a bundle of each folder that Pack has written: "dataset/master" of MASTER, "tutorial" of Tutorial. Files whose source has gone
    /// are left out.
    static void Bundle(const std::filesystem::path& from, const std::filesystem::path& packed, const std::filesystem::path& to);

    /// The game's definition, by the name that the framework's configuration gives for tools. Throws when no such class is registered.
    static Gildrake::Ref<Gildrake::IGameInitializer> Game();
};
