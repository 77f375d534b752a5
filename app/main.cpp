/*
 * Turns the command line into one run of the game and an exit code. main reads the arguments,
 * checks the assets, prepares a preview if one is asked for, opens the window and then either
 * plays a counted number of frames offscreen or hands over to the window's own loop. The frame
 * count decides between the two: zero means that someone is watching, so failures also get a box
 * and a sound device is opened. The early exits all come before Startup::Begin, so none of them
 * owes a Startup::End.
 */
#include "app/Startup.h"
#include "engine/core/Program.h"
#include "engine/core/Threads.h"
#include "engine/drawing/Window.h"
#include "engine/resources/Resources.h"
#include "engine/sound/AudioSource.h"
#include "engine/store/Folders.h"
#include "foundation/logging/Debugger.h"
#include "foundation/logging/Q7NLogger.h"
#include "foundation/utility/Define.h"
#include "foundation/utility/EnvironmentArgumentHelper.h"
#include "sandbox/phone/StandInActivation.h"
#include "sandbox/Visitor.h"
#include "tools/preview/Preview.h"

using namespace Engine;

namespace
{

constexpr const char* title = "Marzipan Meadow";
constexpr std::string_view usage = R"(Marzipan Meadow, a match-3 puzzle game.

usage: {} [options] [NAME=VALUE ...]
  --level FILE         plays your level at once: a sketch, or a level's own file; --level 12 is that page of the book
  --open NAME          shows a popup or page at once, such as ClearPopup; neither of the two touches your own progress
  --frames NUMBER      plays so many frames without a display: from the start, or from when that level or screen is at rest
  --picture FILE.png   keeps the last of them, and needs no display
  --link ADDRESS       starts as if this link had been tapped
  --verbose, --quiet   shows or hides the lines that are meant for developers
  --help               shows this

For makers: RunGroup=NAME Levels=1-20 PlayCount=3 MoveMultiplier=2 has a solver play, reports each result and ends.
LevelEditor opens the editor, for testers.
)";

struct Arguments
{
    // Zero stands for an ordinary run with a display; Read takes only numbers above zero from the
    // command line.
    long frames = 0;
    std::string level, screen, picture, link;
    // IS_DEVELOP or a log level that is already Verbose sets the default; after that the last
    // --verbose or --quiet counts.
    bool isVerbose = Q7NModule::Utility::Define::IS_DEVELOP || Log::Shown == LogLevel::Verbose, wantsHelp = false;

    bool HasPreview() const { return !level.empty() || !screen.empty(); }
};

// Returns nullopt so that Read can report and give up in one statement; main then adds the usage
// and exits with 2.
std::nullopt_t Refuse(std::string_view words)
{
    fmt::print(stderr, "Not understood: {}\n\n", words);
    return std::nullopt;
}

std::optional<Arguments> Read(std::span<char*> words)
{
    Arguments arguments;
    std::vector<std::string> forTools;
    for (size_t i = 1; i < words.size(); ++i)
    {
        // The next word is only looked at here, and a branch that uses it moves i past it. So
        // "--frames abc" matches no branch and is refused as --frames, and so is an option that
        // lacks its value at the end of the line.
        const std::string_view name = words[i], value = i + 1 < words.size() ? words[i + 1] : "";
        if (name == "--help" || name == "-h") arguments.wantsHelp = true;
        else if (name == "--verbose" || name == "--quiet") arguments.isVerbose = name == "--verbose";
        else if (name == "--frames" && FromText(arguments.frames, value) && arguments.frames > 0) ++i;
        else if (name == "--level" && !value.empty()) arguments.level = words[++i];
        else if (name == "--open" && !value.empty()) arguments.screen = words[++i];
        else if (name == "--picture" && !value.empty()) arguments.picture = words[++i];
        else if (name == "--link" && !value.empty()) arguments.link = words[++i];
        else if (!name.starts_with('-')) forTools.emplace_back(name);
        else return Refuse(name);
    }
    constexpr long untilAllHasMovedIn = 60;
    // A picture without a frame count still has to be played offscreen, which a count of 0 would
    // not do.
    if (!arguments.picture.empty() && arguments.frames == 0) arguments.frames = untilAllHasMovedIn;
    if (!arguments.level.empty() && !arguments.screen.empty()) return Refuse("--level and --open together");
    EnvironmentArgumentHelper::ParseArguments(forTools);
    if (!EnvironmentArgumentHelper::AreUnderstood()) return Refuse(fmt::format("{}", fmt::join(forTools, " ")));
    return arguments;
}

/// One file of each kind that the game cannot do without. Who started it from a menu has no console, and gets a box.
bool HasAssets(bool isWatched)
{
    for (const char* path : {"templates/scenes/Splash.xml", "Styles.xml", "atlas/index.txt", "sounds/UI_appear.opus", "drawn_levels.pack"})
    {
        if (Resources::Exists(path)) continue;
        const std::string message =
            fmt::format("The game's files are missing: there is no {} in\n{} or\n{}.\nPlease install the game again.", path,
                        Folders::Assets().string(), Folders::BuiltAssets().string());
        fmt::print(stderr, "{}\n", message);
        if (isWatched) Window::ShowFailure(title, message);
        return false;
    }
    return true;
}

void SilenceGame()
{
    Q7NPlatform::Diagnostics::Q7NLogger::SetCurrentLogLevel(LogLevel::Warning);
    Q7NPlatform::Diagnostics::Debugger::SetCurrentLogLevel(LogLevel::Warning);
    Log::Sink = nullptr; // those who collect failures still hear of them
}

/// Keeps the player out of it, and says what is wrong with what is to be shown.
bool PreparePreview(const Arguments& arguments, std::optional<Sandbox::Visitor>& visitor)
{
    try
    {
        // The visitor belongs to main, so it outlasts this function and goes only when main
        // returns, after Startup::End. It is in place before the level or screen is read.
        visitor.emplace();
        if (!arguments.level.empty()) Preview::OfLevel(arguments.level);
        if (!arguments.screen.empty()) Preview::OfScreen(arguments.screen);
        return true;
    }
    catch (const std::exception& error)
    {
        fmt::print(stderr, "{}\n", error.what());
        return false;
    }
}

/// Only a picture of the end is drawn. What others do takes no game time.
void PlayUnseen(const Arguments& arguments)
{
    const auto playFrame = []
    {
        Threads::WaitUntilIdle();
        Program::Step();
    };
    // Frames that pass until the preview is shown are not counted: --level 12 --frames 60 plays 60
    // more after that. If the program quits meanwhile, the loop below plays none.
    if (arguments.HasPreview()) Preview::WaitUntilShown(playFrame);
    for (long frame = 0; frame < arguments.frames && !Program::IsQuitting(); ++frame) playFrame();
    if (arguments.HasPreview() && !Program::IsQuitting()) Preview::SeeWhetherItStays();
}

bool SavePicture(const std::string& file)
{
    // Making the path absolute can throw too, so it stands inside the try. main turns false into
    // exit code 1.
    try
    {
        Window::Save(std::filesystem::absolute(file));
        return true;
    }
    catch (const std::exception& error)
    {
        fmt::print(stderr, "The picture {} cannot be written: {}\n", file, error.what());
        return false;
    }
}

}

int main(int argc, char** argv)
{
    const auto arguments = Read({argv, size_t(argc)});
    if (!arguments || arguments->wantsHelp)
    {
        // Help that was asked for goes to the standard output and ends with 0; after a refusal the
        // same text goes to the error output and ends with 2.
        fmt::print(arguments ? stdout : stderr, usage, std::filesystem::path(argv[0]).filename().string());
        return arguments ? 0 : 2;
    }
    if (!HasAssets(arguments->frames == 0)) return 1;
    Log::Shown = arguments->isVerbose ? LogLevel::Verbose : LogLevel::Warning;
    std::optional<Sandbox::Visitor> visitor;
    if (arguments->HasPreview() && !PreparePreview(*arguments, visitor)) return 1;
    if (!Window::Open({.title = title, .icon = "AppIcon", .isOffscreen = arguments->frames > 0}))
    {
        if (arguments->frames == 0)
            Window::ShowFailure(title, "The game cannot draw: it needs a display and OpenGL 3.3.\nA newer graphics driver may help.");
        return 1;
    }
    if (arguments->frames == 0 && !AudioSource::OpenDevice()) Log::Warning("there is no sound device; the game plays on silently");
    // Follows the warning about the sound device, which would otherwise be lost with the sink.
    if (!arguments->isVerbose) SilenceGame();
    Sandbox::OpenByLink(arguments->link);
    Startup::Begin();

    if (arguments->frames > 0) PlayUnseen(*arguments);
    else Window::Run();
    // The picture is taken before Startup::End and Window::Close, while the scene and the window
    // still stand. If ExitCode is already nonzero no picture is written and that code is returned;
    // if only the picture fails, the result is 1.
    const bool isFine = arguments->picture.empty() || EnvironmentArgumentHelper::ExitCode != 0 || SavePicture(arguments->picture);
    Startup::End();
    AudioSource::CloseDevice();
    Window::Close();
    return isFine ? EnvironmentArgumentHelper::ExitCode : 1;
}
