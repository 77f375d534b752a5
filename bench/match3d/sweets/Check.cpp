// Refuses boxes of sweets that could not be won, or that hold a sweet which the build has not made: check_sweets ASSETS BUILT_ASSETS
#include "engine/core/Program.h"
#include "engine/resources/Resources.h"
#include "engine/store/Folders.h"
#include "game/modes/match3d/Level.h"

int main(int argc, char** argv)
{
    using namespace Engine;
    bool isFine = argc == 3;
    if (isFine) Resources::Add(New<FolderSource>(argv[2]), Resources::Priority::Loose);
    for (int number = 1; isFine && number <= Custom::Match3D::Level::Count; ++number)
        isFine = Guard([&]
        {
            const std::filesystem::path file = std::filesystem::path(argv[1]) / fmt::format("sweets/{}.json", number);
            Custom::Match3D::Level level;
            FromJson(level, ParseJson(ReadFile(file)));
            const std::string fault = level.Fault();
            if (!fault.empty()) fmt::print(stderr, "{} cannot be won: {}\n", file.string(), fault);
            return fault.empty();
        });
    Program::Finish();
    return isFine ? 0 : 1;
}
