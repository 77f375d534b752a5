/*
 * Lists, opens and finds popups and pages by the name of their template, and tells when the screen
 * has come to rest. All decides which names count, and WhyNot explains a name that is not among
 * them. Samples gives what a screen can be opened with, Open takes one of these, and Find then
 * looks for the node under the same name.
 */
#include "tools/preview/AnyScreen.h"

#include "engine/core/Words.h"
#include "engine/scene/Template.h"
#include "game/app/SwitchSceneManager.h"
#include "game/lobby/LevelPage.h"
#include "game/ui/PopupUtility.h"
#include "ui_framework/input_locks/ScreenLock.h"
#include "ui_framework/pages/PageManager.h"

using namespace Q7NModule::Thimbrel;
using Names = std::vector<std::string>;

static bool IsScreenClass(const Description& described)
{
    return described.IsA(PopupHandler::RegisteredDescription()) || described.IsA(PageHandler::RegisteredDescription());
}

/// The templates that are named after a popup's or page's class, or are called a popup or a page.
Names AnyScreen::All()
{
    Names names;
    for (const auto& [name, path] : Template::All())
    {
        // Where a class has this name, the class alone decides, so one that is no screen stays out
        // even if it ends in "Popup". The ending counts only for names without a class.
        const Description* described = Description::Find(name);
        if (described ? IsScreenClass(*described)
                      : name != "Popup" && name != "MissionFailPopup" && (name.ends_with("Popup") || name.ends_with("Page")))
            names.push_back(name);
    }
    return names;
}

// ---- names that are none

/// How many letters have to be written, left out or changed to make one word of the other.
static size_t Difference(std::string_view one, std::string_view other)
{
    std::vector<size_t> row(other.size() + 1);
    std::iota(row.begin(), row.end(), 0);
    for (size_t i = 0; i < one.size(); ++i)
    {
        size_t before = std::exchange(row[0], i + 1);
        for (size_t k = 0; k < other.size(); ++k)
            before = std::exchange(row[k + 1], std::min({row[k], row[k + 1], before - (one[i] == other[k])}) + 1);
    }
    return row.back();
}

static Names Alike(const std::string& name)
{
    constexpr size_t most = 5;
    const std::string wanted = InSmallLetters(name);
    std::vector<std::pair<size_t, std::string>> ranked;
    for (std::string& screen : AnyScreen::All())
    {
        const std::string known = InSmallLetters(screen);
        const size_t difference = Difference(wanted, known);
        // A screen whose name contains what was wanted is kept however much longer it is;
        // otherwise the limit grows with the length, in whole numbers: 8 letters allow 2.
        if (difference <= wanted.size() / 3 || known.find(wanted) != known.npos) ranked.emplace_back(difference, std::move(screen));
    }
    std::ranges::sort(ranked);
    Names names;
    for (const auto& [difference, screen] : ranked | std::views::take(most)) names.push_back(screen);
    return names;
}

std::string AnyScreen::WhyNot(const std::string& name)
{
    // The search needs All in rising order, which rests on the order in which Template::All gives
    // its names. An empty answer means only that the name is listed: Open can still throw for one
    // that is there by its ending alone.
    if (std::ranges::binary_search(All(), name)) return {};
    if (Template::Exists(name)) return fmt::format("{} is a template, but neither a popup nor a page", name);
    if (const Description* described = Description::Find(name); described && IsScreenClass(*described))
        return fmt::format("the class {0} has no template: {0}.xml is missing below assets/templates", name);
    const Names alike = Alike(name);
    return fmt::format("there is no popup or page {}", name) + (alike.empty() ? "" : fmt::format("; there is {}", fmt::join(alike, ", ")));
}

// ---- the screen

std::vector<AnyScreen::Sample> AnyScreen::Samples(const std::string& name)
{
    // A screen that offers no samples of its own gets a single default one, so there is still
    // something to open it with.
    const auto* typed = Template::Named(name)->Prototype().Get<ITypedScreen>();
    return typed ? typed->UntypedSamples() : std::vector<Sample>(1);
}

Task<> AnyScreen::Open(std::string name, Sample sample)
{
    if (sample.prepare) sample.prepare();
    const Node& prototype = Template::Named(name)->Prototype();
    // What the prototype holds decides here, not the name as in All.
    if (prototype.Get<PageHandler>()) co_await PageManager::ChangeAsync(name, sample.param).OrThrow();
    else if (prototype.Get<PopupHandler>()) co_await PopupManager::ShowAsync(name, sample.param).OrThrow();
    else throw std::invalid_argument(fmt::format("{0} cannot open: in {0}.xml stands no class of a popup or page", name));
}

Ptr<Node> AnyScreen::Find(const std::string& name)
{
    // The page comes first, then the open popups; null when the name is neither.
    const auto page = PageManager::CurrentPage();
    if (page && page->GetName() == name) return page->GetNode();
    for (const PopupHandler* popup : PopupManager::GetOpenedPopups())
        if (popup->GetNode().Name() == name) return popup->GetNode();
    return nullptr;
}

bool AnyScreen::IsAtRest()
{
    using namespace Q7NModule::Core;
    // While a level is still being entered there is no rest, unless a popup is open: then the
    // conditions below decide alone.
    if (LevelPage::Instance && !LevelPage::Instance->IsEnterProcessEnd() && !PopupUtility::CurrentPopup()) return false;
    return PageManager::CurrentPage() && !SwitchSceneManager::OnLoading && !PageManager::IsChanging() && !PopupManager::IsChanging() &&
           !ScreenLock::IsLock() && !ScreenMultiLock::IsLock();
}
