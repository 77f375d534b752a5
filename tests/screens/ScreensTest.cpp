/*
 * Opens each popup or page by name, in each sample, screen shape and supported language, and
 * checks that its texts fit and that something can be tapped. TestBody starts a game per sample
 * and shape, Visit goes through the languages in it, and pictures travel between them as files.
 * From these come a sheet for the screen and a shared one with its neighbours, guarded by a lock
 * because tests run side by side.
 */
#include "tests/screens/ScreensTest.h"

#include "engine/input/Pointers.h"
#include "engine/store/Folders.h"
#include "game/app/LocalizationMediator.h"
#include "game/ui/PopupUtility.h"
#include "sandbox/ClearedLevels.h"
#include "tests/GameTest.h"
#include "tests/screens/ContactSheet.h"
#include "tests/screens/Wishes.h"
#include "tools/preview/AnyScreen.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

using namespace Engine;
namespace fs = std::filesystem;

namespace
{

class Screens : public GameTest
{
public:
    explicit Screens(std::string name) : name(std::move(name)) {}

    void TestBody() override
    {
        fs::remove_all(folder / name);
        fs::create_directories(folder / name);
        std::vector<ContactSheet::Row> rows;
        // The number of samples is known only once a game runs, so the count starts at 1 and is
        // corrected by what Visit returns. With 0 the loop ends after the first round of shapes.
        for (int sample = 0, sampleCount = 1; sample < sampleCount; ++sample)
            for (const ScreenShape shape : wishes.shapes)
            {
                UsePhone(fmt::format("phone{}_{}", sample, shape.Name()));
                sampleCount = PlayAndKill([&] { return Visit(sample, shape); });
                ContactSheet::Row row;
                for (const DeviceLanguage language : wishes.pictured)
                    if (const fs::path file = FileOf(sample, shape, language); fs::exists(file))
                        row.push_back(ContactSheet::Shrunk(Picture::FromPng(ReadFile(file)), shape.SheetHeight()));
                // Empty rows are left out, since ContactSheet::Save needs a picture in each.
                if (!row.empty()) rows.push_back(std::move(row));
            }
        if (rows.empty()) return;
        RenewSheetOfAll(ContactSheet::Shrunk(rows[0][0], rows[0][0].height / 2));
        // With one language each row holds a single picture, so all of them are moved into the
        // first row.
        if (wishes.pictured.size() == 1) // a long strip is hard to look at
            for (; rows.size() > 1; rows.erase(rows.begin() + 1)) rows[0].push_back(rows[1][0]);
        ContactSheet::Save(rows, folder / (name + ".png"));
    }

private:
    fs::path FileOf(int sample, ScreenShape shape, DeviceLanguage language) const
    {
        return folder / name / fmt::format("{}_{}_{}.png", sample + 1, NameOf(language), shape.Name());
    }

    /// A button is within reach, or what lies under a finger hears it: nothing covers what would lead on.
    static bool CanBeTapped()
    {
        if (!WithinReach().empty()) return true;
        // Starts at whatever lies on top in the middle of the screen and climbs through its
        // parents, as a click there may be heard by one of them.
        for (const Node* node = Pointers::Top(Screen::Size() * 0.5f); node; node = node->Parent())
            for (const Ref<Component>& one : node->Components())
                if (dynamic_cast<const IPointerClick*>(one.Get()) || dynamic_cast<const IPointerDown*>(one.Get())) return true;
        return false;
    }

    /// Opens one sample in each language. Tells how many samples there are.
    int Visit(int index, ScreenShape shape) const
    {
        shape.Use();
        WaitUntil(AnyScreen::IsAtRest);
        if (AnyScreen::Samples(name).empty()) return 0;
        size_t count = 0;
        for (const DeviceLanguage language : LocalizationMediator::SupportedLanguages())
        {
            SCOPED_TRACE(fmt::format("sample {} in {} at {}", index + 1, NameOf(language), shape.Name()));
            PopupUtility::CloseAll();
            WaitUntil([] { return AnyScreen::IsAtRest() && PopupUtility::IsNoPopup(); });
            LocalizationMediator::ChangeLanguage(language);
            // The samples are asked for again after the change of language, and at throws if there
            // are now too few.
            const auto samples = AnyScreen::Samples(name);
            count = samples.size();
            // The weak pointer becomes null when the node is destroyed, which tells a screen that
            // closed itself during the second of waiting.
            const Weak<Node> screen = Open(samples.at(size_t(index)));
            Wait(1);
            if (!screen) throw std::runtime_error(name + " goes away at once: REGISTER its class, or give it a sample with which it stays");
            ExpectTextsToFit(*screen);
            WaitUntil(CanBeTapped);
            // Shoot gets a path below build/pictures without the extension, while FileOf gives the
            // full file name.
            if (std::ranges::count(wishes.pictured, language) > 0)
                Shoot(fs::relative(FileOf(index, shape, language), folder.parent_path()).replace_extension());
        }
        PopupUtility::CloseAll();
        WaitUntil(AnyScreen::IsAtRest);
        return int(count);
    }

    Ptr<Node> Open(AnyScreen::Sample sample) const
    {
        // The former prepare is copied into the new one before it is overwritten; otherwise the
        // function would call itself.
        sample.prepare = [prepare = sample.prepare]
        {
            if (prepare) prepare();
            Sandbox::HaveSeenAllOffers(); // which would lie over it: the player may be further now
        };
        AnyScreen::Open(name, sample).Start();
        WaitUntil(AnyScreen::IsAtRest);
        return AnyScreen::Find(name);
    }

    /// The sheet that this screen is on, with the latest picture of each of its neighbours.
    void RenewSheetOfAll(const Picture& small) const
    {
        constexpr size_t across = 8, onSheet = 3 * across;
        const std::vector<std::string> all = AnyScreen::All();
        // A sheet has 3 rows of 8, which makes 24. The screen at index 30 is on sheet 1, covers 24
        // to 47 and is saved as screens_02.png.
        const size_t sheet = size_t(std::ranges::find(all, name) - all.begin()) / onSheet;
        const int lock = open(folder.c_str(), O_RDONLY); // their tests run side by side
        // Held until the close below, so that no other test writes its small picture or the same
        // sheet in between.
        flock(lock, LOCK_EX);
        fs::create_directories(folder / "small");
        WriteFile(folder / "small" / (name + ".png"), small.ToPng());
        std::vector<ContactSheet::Row> rows;
        for (size_t i = sheet * onSheet; i < std::min(all.size(), (sheet + 1) * onSheet); ++i)
            if (const fs::path file = folder / "small" / (all[i] + ".png"); fs::exists(file))
            {
                if (rows.empty() || rows.back().size() == across) rows.emplace_back();
                rows.back().push_back(Picture::FromPng(ReadFile(file)));
            }
        ContactSheet::Save(rows, folder.parent_path() / fmt::format("screens_{:02}.png", sheet + 1));
        close(lock);
    }

    const std::string name;
    const fs::path folder = fs::absolute("build/pictures/screens");
    const ScreenWishes wishes;
};

}

void RegisterScreenTests()
{
    const std::string filter = GTEST_FLAG_GET(filter);
    // A filter such as Sights.Lobby ends here, but Sights.* goes on, since a wildcard might match
    // a screen too.
    if (filter.find_first_of("*?-") == filter.npos && filter.find("Screens.") == filter.npos) return; // spares each other test the search
    // The name is captured by copy, because the test is made only when it runs, long after this
    // loop.
    for (const std::string& name : AnyScreen::All())
        testing::RegisterTest("Screens", name.c_str(), nullptr, nullptr, __FILE__, __LINE__, [name] { return new Screens(name); });
}
