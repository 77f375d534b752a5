/*
 * Makes all lines of one list up front, hidden, and at each Setup shows the first whose condition
 * holds, or the default if none does. OnCreated has to run before Setup, which only walks the
 * lines made there.
 */
#include "game/flow/level_popups/fail_info/FailInfo.h"

#include "engine/scene/Template.h"
#include "game/Prelude.h"

REGISTER(FailInfo)
REGISTER(FailInfoSelector)

bool FailInfo::ActivateIfCan()
{
    const bool canShow = Guard([&] { return CanShow(); });
    GetNode().SetActive(canShow);
    if (canShow) Guard([&] { Redraw(); });
    return canShow;
}

void FailInfoSelector::OnCreated()
{
    const std::vector<std::string> names = (isAdditional ? FailInfo::AdditionalLines : FailInfo::Lines).Answers();
    for (const std::string& name : std::views::reverse(names))
        Guard([&]
        {
            const Ref<Node> line = Template::Named(name)->Make(GetNode());
            line->SetActive(false);
            failInfos.emplace_back(&*Ptr(line->Get<FailInfo>()));
        });
    if (defaultInfo) defaultInfo->SetActive(false);
}

void FailInfoSelector::Setup()
{
    GetNode().SetActive(true);
    // Setup may run again, and a line shown the last time may no longer hold.
    for (const Weak<FailInfo>& line : failInfos) line->GetNode().SetActive(false);
    // The search switches the line on as it asks, and stops there, so lower lines are neither
    // asked nor shown.
    const auto shown = std::ranges::find_if(failInfos, [](const Weak<FailInfo>& line) { return line->ActivateIfCan(); });
    if (shown != failInfos.end()) Q7NLogger::Log("FailInfoSelector.Setup :: {}", (*shown)->GetNode().Name());
    if (defaultInfo) defaultInfo->SetActive(shown == failInfos.end());
}

static bool IsShown(const Weak<FailInfo>& line) { return line->GetNode().IsActiveSelf(); }

int FailInfoSelector::ActivateCount() const { return int(std::ranges::count_if(failInfos, IsShown)); }

bool FailInfoSelector::HasLastWord() const
{
    // CanShow isn't asked again here, so the answer is that of the latest Setup.
    return std::ranges::any_of(failInfos, [](const Weak<FailInfo>& line) { return IsShown(line) && line->IsLastWord(); });
}
