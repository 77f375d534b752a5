#include "sandbox/phone/WebPages.h"

namespace Sandbox
{

const WebPage* WebPage::At(std::string_view url)
{
    static constexpr std::string_view site = "https://sandbox.invalid/pages/";
    static constexpr WebPage pages[] = {
        {"terms", "Terms of Service",
         "This page stands in for a publisher's terms.\n\n1. The game is free to play.\n2. Coins, lives and boosters have no value outside "
         "it.\n3. Purchases in the sandbox move no money."},
        {"privacy", "Privacy Policy",
         "This page stands in for a publisher's policy.\n\nYour progress, your account and the game's reports are kept in folders on this "
         "machine. Nothing leaves it. Delete the folders and all is forgotten."},
        {"partners", "Advertising partners", "The sandbox's ad network is the only one. It knows one advertiser, who sells lemonade."},
        {"terms-kr", "이용약관",
         "이 페이지는 이용약관의 예시입니다.\n\n1. 게임은 무료입니다.\n2. 샌드박스의 구매에는 실제 결제가 없습니다."},
        {"privacy-kr", "개인정보 처리방침",
         "이 페이지는 개인정보 처리방침의 예시입니다.\n\n모든 데이터는 이 기기에만 저장되며 밖으로 전송되지 않습니다."},
    };
    for (const WebPage& page : pages)
        if (url.starts_with(site) && url.substr(site.size()) == page.name) return &page;
    return nullptr;
}

}
