/*
 * The constructor redirects the static log sink into said and registers an asset folder, and the
 * destructor takes both back, since the sink holds a pointer to the fixture that would otherwise
 * dangle.
 */
#pragma once

#include <gtest/gtest.h>

#include "engine/core/Log.h"
#include "engine/resources/Resources.h"
#include "engine/store/Folders.h"
#include "engine/store/Store.h"
#include "tests/Ground.h"

/// Hears what is logged, and has a folder of assets for itself.
class FoundationTest : public testing::Test
{
protected:
    FoundationTest() : folder(Engine::Folders::Data())
    {
        Engine::Log::Sink = [this](Engine::LogLevel, std::string_view text) { said += std::string(text) + '\n'; };
        Engine::Resources::UnloadUnused();
        Engine::Resources::Add(assets, Engine::Resources::Priority::Downloaded);
    }
    ~FoundationTest() override
    {
        Engine::Log::Sink = Engine::Log::ToStandardError;
        Engine::Resources::Remove(*assets);
    }

    void WriteAsset(const std::string& path, std::string_view text)
    {
        Engine::WriteFile(folder / "assets" / path, text);
        // Lets go of what was loaded but is unused, so that the next load can see the new text.
        Engine::Resources::UnloadUnused();
    }

    /// Whether this was logged since the last question.
    bool Said(std::string_view text) { return std::exchange(said, "").find(text) != std::string::npos; }

    // Must stand before assets, whose initializer reads it.
    std::filesystem::path folder;
    Engine::Ref<Engine::ResourceSource> assets = Engine::New<Engine::FolderSource>(folder / "assets");
    std::string said;
};
