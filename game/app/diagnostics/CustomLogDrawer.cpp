/*
 * Fills the popup's text with the lines of one kind of tester log, or closes the popup on entry
 * when Define::IsTesting is false.
 */
#include "game/app/diagnostics/CustomLogDrawer.h"

#include "engine/text/Text.h"
#include "game/data/Define.h"
#include "game/Prelude.h"

REGISTER(CustomLogDrawer)

void CustomLogDrawer::OnWillEnter()
{
    if (Define::IsTesting()) ShowCustomLog();
    else Close();
}

std::vector<CustomLogDrawer::Sample> CustomLogDrawer::Samples() const
{
    return {Sample({}, [] { Vorteq::Profile::SetUserLv(Vorteq::Profile::ENABLE_CHEAT); })};
}

void CustomLogDrawer::ShowLines(TesterLog::Kind kind)
{
    const std::vector<std::string>& lines = TesterLog::Lines(kind);
    std::string text;
    // Counts from size down to 1, since an unsigned number cannot fall below 0. Lines a, b, c come
    // out as [3] c, [2] b, [1] a.
    for (size_t number = lines.size(); number > 0; --number) text += fmt::format("[{0}] {1}\n", number, lines[number - 1]);
    logText->SetText(std::move(text));
}
