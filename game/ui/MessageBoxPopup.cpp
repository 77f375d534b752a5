/*
 * Fills a message box with the four texts it was opened with, then makes its panel as high as the
 * message needs. The order matters: the fitting measures the message text as it stands, so the
 * texts must be set before it. A file that could not be saved is told of through the same box.
 */
#include "game/ui/MessageBoxPopup.h"

#include "engine/core/Words.h"
#include "engine/text/AsWritten.h"
#include "game/ui/PopupUtility.h"

namespace Custom
{

REGISTER(MessageBoxPopup)

static MessageBoxTexts LostFile(const std::filesystem::path& file)
{
    return {"error",
            fmt::format("This file cannot be saved. The disk may be full, or the folder read-only.\n{}\nYour changes are still here: "
                        "mend that, and save again.",
                        file.string()),
            "ok", ""};
}

Task<> MessageBoxPopup::TellOfLostFile(std::filesystem::path file) { co_await PopupUtility::ShowAsync<MessageBoxPopup>(LostFile(file)); }

void MessageBoxPopup::OnWillEnter()
{
    title->SetText(Param().title);
    message->SetText(AsWritten(Param().message));
    ok->SetText(Param().ok);
    cancel->SetText(Param().cancel);
    // The label's parent is switched, not only the label, so a blank text takes the whole button
    // away.
    cancel->GetNode().Parent()->SetActive(!IsBlank(Param().cancel));
    FitPanel();
}

/// It is as high as the message needs, up to where that has to shrink.
void MessageBoxPopup::FitPanel()
{
    constexpr float most = 1000;
    const Vector2 room = message->GetNode().Size(), size = panel->Size();
    // What the panel has around the message is kept: a panel 500 high with 200 for the message,
    // which now needs 350, becomes 650.
    panel->SetSize({size.x, std::min(size.y - room.y + message->PreferredSize(room.x).y, most)});
}

auto MessageBoxPopup::Samples() const -> std::vector<Sample>
{
    return {MessageBoxTexts{"MODIFIED", "레벨이 변경되었습니다. 저장하시겠습니까?\nThe level has changed. Do you want to save it?", "YES",
                            "NO"},
            LostFile("/home/maker/.local/share/marzipan-meadow/levels/12.txt")};
}

}
