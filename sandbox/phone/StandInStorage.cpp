/*
 * Keeps each key's value in a file of its own below the data folder and offers this to the program
 * as the ProtectedStorage service.
 */
#include "engine/core/Encoding.h"
#include "engine/device/ProtectedStorage.h"
#include "engine/store/Folders.h"
#include "sandbox/Sandbox.h"

namespace Sandbox
{

using namespace Engine;

namespace
{

/// A file for each secret, in a folder that only the user can enter.
class StandInStorage final : public ProtectedStorage
{
public:
    std::optional<std::string> Read(const std::string& key) override
    {
        return std::filesystem::exists(FileOf(key)) ? std::optional(ReadFile(FileOf(key))) : std::nullopt;
    }

    void Write(const std::string& key, const std::string& value) override
    {
        std::filesystem::create_directories(Folder());
        // Set before the value is written, and again at each write, since create_directories
        // leaves the mode of a folder that already exists as it was.
        std::filesystem::permissions(Folder(), std::filesystem::perms::owner_all);
        WriteFile(FileOf(key), value);
    }

    // Removing a key that has no file does nothing.
    void Remove(const std::string& key) override { std::filesystem::remove(FileOf(key)); }

private:
    static std::filesystem::path Folder() { return Folders::Data() / "protected"; }
    static std::filesystem::path FileOf(const std::string& key) { return Folder() / (EscapeUrl(key) + ".secret"); }
};

const Part standInStorage([] { Service<ProtectedStorage>::Install(std::make_shared<StandInStorage>()); });

}

}
