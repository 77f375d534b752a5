/*
 * Works out where the program's files lie, and reads and writes whole files. The data folder is
 * settled at the first call of Data, unless SetData came before, and Works falls back on it.
 * Program is searched for once, starting from the executable, and Assets and BuiltAssets build on
 * it unless the environment names another folder.
 */
#include "engine/store/Folders.h"

#include <cerrno>
#include <cstdlib>
#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

namespace Engine
{

namespace
{

std::filesystem::path dataFolder, worksFolder;

// Takes its reason from errno, so a caller that cleans up first has to put errno back.
[[noreturn]] void Fail(const std::filesystem::path& path) { throw std::system_error(errno, std::generic_category(), path.string()); }

std::filesystem::path ProgramFile()
{
    std::error_code ignored;
    return std::filesystem::read_symlink("/proc/self/exe", ignored);
}

std::filesystem::path FromEnvironment(const char* name, std::filesystem::path otherwise)
{
    const char* value = std::getenv(name);
    // A variable that is set but empty counts as unset.
    return value && *value ? std::filesystem::path(value) : std::move(otherwise);
}

}

std::filesystem::path Folders::Data()
{
    if (dataFolder.empty())
    {
        const std::filesystem::path home = FromEnvironment("HOME", std::filesystem::temp_directory_path());
        // MARZIPAN_DATA is taken as it stands, while the others get a folder of the game's own
        // below them: with only HOME=/home/me set, the result is
        // /home/me/.local/share/marzipan-meadow.
        SetData(FromEnvironment("MARZIPAN_DATA", FromEnvironment("XDG_DATA_HOME", home / ".local/share") / "marzipan-meadow"));
    }
    return dataFolder;
}

void Folders::SetData(std::filesystem::path folder)
{
    dataFolder = std::move(folder);
    std::error_code ignored;
    std::filesystem::create_directories(dataFolder, ignored);
}

std::filesystem::path Folders::Works() { return worksFolder.empty() ? Data() : worksFolder; }
void Folders::SetWorks(std::filesystem::path folder) { worksFolder = std::move(folder); }

std::filesystem::path Folders::Program()
{
    static const std::filesystem::path found = []
    {
        std::error_code ignored;
        // Goes up from the executable's folder by one: /usr/bin/game leads to
        // /usr/share/marzipan-meadow.
        const std::filesystem::path installed = ProgramFile().parent_path().parent_path() / "share/marzipan-meadow";
        if (std::filesystem::is_directory(installed, ignored)) return installed;
        // Climbs until the root, which has no relative path. A folder called build is passed over
        // even if it holds assets.
        for (std::filesystem::path at = ProgramFile().parent_path(); at.has_relative_path(); at = at.parent_path())
            if (std::filesystem::is_directory(at / "assets", ignored) && at.filename() != "build") return at;
        return std::filesystem::current_path();
    }();
    return found;
}

std::filesystem::path Folders::Assets() { return FromEnvironment("MARZIPAN_ASSETS", Program() / "assets"); }
std::filesystem::path Folders::BuiltAssets()
{
    std::error_code ignored;
    const std::filesystem::path beside = ProgramFile().parent_path() / "built_assets";
    return FromEnvironment("MARZIPAN_BUILT_ASSETS", std::filesystem::is_directory(beside, ignored) ? beside : Program() / "built_assets");
}

void WriteFile(const std::filesystem::path& path, std::string_view bytes)
{
    if (path.has_parent_path()) std::filesystem::create_directories(path.parent_path());
    // The draft lies in the same folder, since a rename replaces a file in one step only within
    // one file system.
    const std::filesystem::path draft = path.string() + ".new";
    const int file = open(draft.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0644);
    if (file < 0) Fail(draft);
    while (!bytes.empty())
    {
        const ssize_t written = write(file, bytes.data(), bytes.size());
        if (written < 0 && errno == EINTR) continue;
        if (written < 0)
        {
            const int reason = errno;
            close(file);
            unlink(draft.c_str());
            errno = reason;
            Fail(draft);
        }
        // A write may take fewer bytes than it was offered; the loop goes on with the rest.
        bytes.remove_prefix(size_t(written));
    }
    // The bytes must reach the disk before the rename, or a loss of power could leave the final
    // name with missing content. The file is closed even when this fails.
    const bool isSafe = fsync(file) == 0;
    if (close(file) != 0 || !isSafe) Fail(draft);
    std::filesystem::rename(draft, path);
}

std::string ReadFile(const std::filesystem::path& path)
{
    const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (file < 0) Fail(path);
    std::string bytes;
    // The size only spares reallocations; the loop below reads to the end whatever it says.
    if (struct stat facts{}; fstat(file, &facts) == 0 && S_ISREG(facts.st_mode)) bytes.reserve(size_t(facts.st_size));
    char block[65536];
    ssize_t count = 0;
    while ((count = read(file, block, sizeof block)) > 0 || (count < 0 && errno == EINTR))
        if (count > 0) bytes.append(block, size_t(count));
    const int reason = errno;
    close(file);
    if (count < 0)
    {
        errno = reason;
        Fail(path);
    }
    return bytes;
}

}
