/*
 * Finds the built-in page for an address below the site's prefix and picks the translation that
 * suits the phone's language. The name after the prefix is compared as it stands and with the
 * language's ending; a page with the ending wins, and the one without it is the fallback. The
 * result points into a static table, so it stays valid and the caller must not free it.
 */
#include "sandbox/phone/WebPages.h"

#include "engine/device/DeviceLanguage.h"

namespace Sandbox
{

using Engine::DeviceLanguage;

const WebPage* WebPage::At(std::string_view url)
{
    static constexpr std::string_view site = "https://sandbox.invalid/pages/";
    // A translation bears the name of its original plus -kr, -jp or -es. A new language needs its
    // rows here and its ending in the lookup below.
    static constexpr WebPage pages[] = {
        {"terms", "Terms of Service",
         "This page stands in for a publisher's terms.\n\n1. The game is free to play.\n2. Coins, lives and boosters have no cash "
         "value.\n3. Purchases in the sandbox move no money."},
        {"privacy", "Privacy Policy",
         "This page stands in for a publisher's policy.\n\nYour progress, your account and the game's reports are kept in folders on this "
         "machine. Nothing leaves it. Delete the folders and all is forgotten."},
        {"partners", "Advertising partners", "The sandbox's ad network is the only one. It knows one advertiser, who sells lemonade."},
        {"terms-kr", "이용약관",
         "이 페이지는 이용약관의 예시입니다.\n\n1. 게임은 무료입니다.\n2. 코인, 하트, 부스터는 게임 밖에서 가치가 없습니다.\n"
         "3. 샌드박스의 구매에는 실제 결제가 없습니다."},
        {"privacy-kr", "개인정보 처리방침",
         "이 페이지는 개인정보 처리방침의 예시입니다.\n\n모든 데이터는 이 기기에만 저장되며 밖으로 전송되지 않습니다."},
        {"partners-kr", "광고 파트너", "샌드박스의 광고 네트워크 하나뿐이에요. 광고주도 레모네이드 가게 하나뿐이고요."},
        {"terms-jp", "利用規約",
         "このページは利用規約の見本です。\n\n1. ゲームは無料で遊べます。\n2. コイン、ライフ、ブースターにゲーム外での価値はありません。\n"
         "3. サンドボックスでの購入にお金はかかりません。"},
        {"privacy-jp", "プライバシーポリシー",
         "このページはプライバシーポリシーの見本です。\n\n進行状況、アカウント、ゲームの記録はこの端末のフォルダに保存され、外には"
         "送られません。フォルダを消せば、すべて消えます。"},
        {"partners-jp", "広告パートナー", "サンドボックスの広告ネットワークだけです。広告主もレモネード屋さん一軒だけです。"},
        {"terms-es", "Términos del servicio",
         "Esta página representa los términos de un editor.\n\n1. El juego es gratis.\n2. Las monedas, vidas y potenciadores no tienen "
         "valor fuera de él.\n3. Las compras del sandbox no mueven dinero."},
        {"privacy-es", "Política de privacidad",
         "Esta página representa la política de un editor.\n\nTu progreso, tu cuenta y los informes del juego se guardan en carpetas de "
         "este equipo. Nada sale de él. Borra las carpetas y todo queda olvidado."},
        {"partners-es", "Socios publicitarios",
         "La red publicitaria del sandbox es la única. Conoce a un solo anunciante, que vende limonada."},
    };
    // Whatever follows the prefix, a query or fragment too, counts as part of the name.
    if (!url.starts_with(site)) return nullptr;

    const DeviceLanguage language = Engine::SystemLanguage();
    const std::string name(url.substr(site.size())), own = name + (language == DeviceLanguage::Korean     ? "-kr"
                                                                   : language == DeviceLanguage::Japanese ? "-jp"
                                                                   : language == DeviceLanguage::Spanish  ? "-es"
                                                                                                          : "");
    const WebPage* found = nullptr;
    // On a Korean phone "terms" first takes the plain page, which "terms-kr" then replaces because
    // it equals own. The check of found keeps a plain page from displacing a translation that came
    // earlier.
    for (const WebPage& page : pages)
        if (page.name == own || (page.name == name && !found)) found = &page;
    return found;
}

}
