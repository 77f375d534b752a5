// Renders the recipes of assets/sounds into WAV files: render_sounds FROM TO. Only what has changed is done again.
#include "tools/assets/Synth.h"

#include <filesystem>
#include <fstream>
#include <iostream>

int main(int argc, char** argv)
{
    if (argc != 3)
    {
        std::cerr << "render_sounds FROM TO\n";
        return 2;
    }
    const std::filesystem::path from = argv[1], to = argv[2];
    const auto renderer = std::filesystem::last_write_time(std::filesystem::canonical("/proc/self/exe"));
    bool isFine = true;
    std::filesystem::create_directories(to);
    for (const auto& entry : std::filesystem::recursive_directory_iterator(from))
    {
        if (entry.path().extension() != ".sound") continue;
        const std::filesystem::path out = to / entry.path().filename().replace_extension(".wav");
        if (std::filesystem::exists(out) && std::filesystem::last_write_time(out) > std::max(entry.last_write_time(), renderer)) continue;
        std::ifstream file(entry.path());
        const std::string recipe{std::istreambuf_iterator<char>(file), {}};
        try
        {
            const std::string wav = ToWav(Render(recipe));
            std::ofstream(out, std::ios::binary).write(wav.data(), std::streamsize(wav.size()));
        }
        catch (const std::exception& error)
        {
            std::cerr << entry.path().string() << ": " << error.what() << "\n";
            isFine = false;
        }
    }
    return isFine ? 0 : 1;
}
