// Turns the levels of assets/levels into the files that the game loads: pack_levels FROM TO. Only what has changed is done again.
#include "engine/core/Program.h"
#include "tools/levels/LevelPacker.h"

int main(int argc, char** argv)
{
    if (argc != 3)
    {
        fmt::print(stderr, "pack_levels FROM TO\n");
        return 2;
    }
    bool isFine = false;
    Engine::Guard([&]
    {
        const auto packer = std::filesystem::last_write_time(std::filesystem::canonical("/proc/self/exe"));
        isFine = LevelPacker::Pack(*LevelPacker::Game(), argv[1], argv[2], packer);
    });
    Engine::Program::Finish();
    return isFine ? 0 : 1;
}
