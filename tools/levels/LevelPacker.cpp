#include "tools/levels/LevelPacker.h"

#include "engine/store/Folders.h"
#include "game/levels/LevelDownloadHelper.h"
#include "match3/formats/binary/FixedRecordsSerializer.h"
#include "match3/formats/json/JsonSerializer.h"
#include "match3/model/Configuration.h"
#include "match3/play/EditGameController.h"

using namespace Engine;

using namespace Gildrake;
namespace fs = std::filesystem;

static bool IsLevel(const fs::path& file) { return file.extension() == ".json" && file.parent_path().filename() != "Tutorial"; }

static bool IsForMakers(const fs::path& file)
{
    return file.extension() == ".md" || file.extension() == ".png" || file.extension() == ".svg" ||
           file.parent_path().filename() == "sketches";
}

static std::string ToBytes(IGameInitializer& game, const fs::path& level)
{
    auto controller = New<EditGameController>(game, nullptr);
    controller->InitializeBeforeLoad();
    JsonSerializer::JsonSerializationManager::LoadWithoutInitialize(*controller, ReadFile(level), level.string());
    if (controller->Tiles().empty()) throw std::runtime_error("no level");
    return FixedRecordSerializer::FixedRecordsSerializationManager::Save(*controller);
}

bool LevelPacker::Pack(IGameInitializer& game, const fs::path& from, const fs::path& to, fs::file_time_type newest)
{
    bool isFine = true;
    for (const auto& entry : fs::recursive_directory_iterator(from))
    {
        if (!entry.is_regular_file() || IsForMakers(entry.path())) continue;
        const bool isLevel = IsLevel(entry.path());
        fs::path out = to / fs::relative(entry.path(), from);
        if (isLevel) out.replace_extension(".bytes");
        if (fs::exists(out) && fs::last_write_time(out) >= std::max(entry.last_write_time(), newest)) continue;
        try
        {
            WriteFile(out, isLevel ? ToBytes(game, entry.path()) : ReadFile(entry.path()));
        }
        catch (const std::exception& error)
        {
            Log::Error(fmt::format("{}: {}", entry.path().string(), error.what()));
            isFine = false;
        }
    }
    return isFine;
}

void LevelPacker::Bundle(const fs::path& from, const fs::path& packed, const fs::path& to)
{
    using Custom::LevelDownloadHelper;
    for (const auto& folder : fs::directory_iterator(from))
    {
        if (!folder.is_directory() || !fs::exists(packed / folder.path().filename())) continue;
        const std::string set = folder.path().filename().string();
        std::map<std::string, std::string> contents;
        for (const auto& entry : fs::recursive_directory_iterator(folder))
        {
            fs::path path = entry.path().lexically_relative(folder);
            if (IsLevel(entry.path())) path.replace_extension(".bytes");
            if (fs::is_regular_file(packed / set / path))
                contents[LevelDownloadHelper::GetLevelDataRootDirectory(set) + "/" + path.string()] = ReadFile(packed / set / path);
        }
        PackSource::Write(to / (set == "Tutorial" ? "tutorial" : LevelDownloadHelper::GetDatasetBundleName(set)), contents);
    }
}

Ref<IGameInitializer> LevelPacker::Game()
{
    std::string name = ConfigurationUtility::GetCurrentConfiguration()->initializerName; // "Custom.CustomGameInitializer, Game"
    name.resize(std::min(name.find(','), name.size()));
    const Description* description = Description::Find(std::string_view(name).substr(name.rfind('.') + 1));
    const Ref<Object> made = description && description->make ? description->make() : nullptr;
    auto* game = dynamic_cast<IGameInitializer*>(made.Get());
    if (!game) throw std::runtime_error(fmt::format("{} is not registered", name));
    return Ref<IGameInitializer>(game);
}
