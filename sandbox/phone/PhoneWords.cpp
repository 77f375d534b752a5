/*
 * Translates what the phone says by looking the English text up in a constant table, where that
 * text is itself the key. A phrase that is not in the table, or a language without a column, comes
 * back in English, so a missing translation shows but does not fail. The form with a name
 * translates the pattern first and fills it in afterwards, because the table holds patterns and
 * not finished sentences.
 */
#include "sandbox/phone/PhoneWords.h"

#include "engine/device/DeviceLanguage.h"

#include <algorithm>
#include <iterator>

namespace Sandbox
{

using Engine::DeviceLanguage;

namespace
{

// The views point at string literals, which live as long as the program. The order of the fields
// is the order of the columns below: two swapped columns would still compile and speak the wrong
// language.
struct Phrase
{
    std::string_view english, korean, japanese, spanish;
};

// A key must equal the caller's text to the last character, or the phrase stays English; whoever
// changes an English text at a call must change it here too. Where the English has a {}, each
// translation needs one as well, at whatever place its grammar wants it. If a key stood here
// twice, the first would win.
constexpr Phrase dictionary[] = {
    {"Cancel", "취소", "キャンセル", "Cancelar"},
    {"Close", "닫기", "閉じる", "Cerrar"},
    {"Skip", "건너뛰기", "スキップ", "Omitir"},
    {"Allow", "허용", "許可", "Permitir"},
    {"Don't allow", "허용 안 함", "許可しない", "No permitir"},
    {"Block", "차단", "ブロック", "Bloquear"},
    {"Back to the game", "게임으로 돌아가기", "ゲームに戻る", "Volver al juego"},

    // the app store
    {"App store (stand-in)", "앱 스토어 (모의)", "アプリストア（模擬）", "Tienda (simulada)"},
    {"This is a test purchase. No money moves.", "테스트 구매예요. 실제로 결제되지 않아요.", "テスト購入です。お金はかかりません。",
     "Es una compra de prueba. No se mueve dinero."},
    {"Buy for {}", "{}에 구매", "{}で購入", "Comprar por {}"},
    {"Decline", "거절", "拒否", "Rechazar"},
    {"as a card that is refused", "카드가 거절된 것처럼", "カードが使えないときのように", "como una tarjeta denegada"},
    {"Defer", "보류", "保留", "Aplazar"},
    {"until \"sandbox approve\"", "\"sandbox approve\" 할 때까지", "「sandbox approve」まで", "hasta \"sandbox approve\""},

    // ads
    {"Rewarded video (stand-in)", "보상형 동영상 (모의)", "リワード動画（模擬）", "Vídeo con premio (simulado)"},
    {"Interstitial (stand-in)", "전면 광고 (모의)", "全画面広告（模擬）", "Anuncio (simulado)"},
    {"Sunny Lemonade", "햇살 레모네이드", "おひさまレモネード", "Limonada Soleada"},
    {"Freshly squeezed, and entirely made up.", "갓 짜낸, 세상에 없는 레모네이드.", "しぼりたて。でも、どこにもありません。",
     "Recién exprimida y totalmente inventada."},
    {"Learn more", "더 알아보기", "くわしく見る", "Más información"},
    {"a stand-in banner", "모의 배너", "模擬バナー", "un anuncio simulado"},

    // consent and tracking
    {"Consent form (stand-in)", "동의 양식 (모의)", "同意フォーム（模擬）", "Consentimiento (simulado)"},
    {"{} asks for your consent", "{}에서 동의를 요청합니다", "「{}」が同意を求めています", "{} te pide tu consentimiento"},
    {"May we and our partners store information on this device, and use it to choose ads for you? You can change your mind in the game's "
     "settings.",
     "저희와 파트너가 이 기기에 정보를 저장하고 맞춤 광고에 사용해도 될까요? 게임 설정에서 언제든지 바꿀 수 있어요.",
     "当社とパートナーがこの端末に情報を保存し、あなたに合う広告を選ぶために使ってもよろしいですか？ゲームの設定でいつでも変更できます。",
     "¿Podemos nosotros y nuestros socios guardar información en este dispositivo y usarla para elegir tus anuncios? Puedes cambiar de "
     "opinión en los ajustes del juego."},
    {"our partners", "파트너", "パートナー", "nuestros socios"},
    {"Consent", "동의", "同意する", "Acepto"},
    {"Do not consent", "동의 안 함", "同意しない", "No acepto"},
    {"Allow this game to track your activity across other apps?", "이 게임이 다른 앱에서의 활동을 추적하도록 허용할까요?",
     "このゲームが他のアプリでの行動を追跡することを許可しますか？", "¿Permitir que este juego siga tu actividad en otras apps?"},
    {"Ask app not to track", "추적하지 않도록 요청", "追跡しないように要求", "Pedir que no me siga"},

    // signing in and sharing
    {"{} (stand-in)", "{} (모의)", "{}（模擬）", "{} (simulado)"},
    {"Choose an account", "계정을 선택하세요", "アカウントを選択", "Elige una cuenta"},
    {"Share", "공유", "共有", "Compartir"},
    {"Messages", "메시지", "メッセージ", "Mensajes"},
    {"Mail", "메일", "メール", "Correo"},
    {"Camera", "카메라", "カメラ", "Cámara"},
    {"Take the photo", "사진 찍기", "撮影する", "Hacer la foto"},
    {"Photos", "사진", "写真", "Fotos"},
    {"Meadow", "들판", "草原", "Prado"},

    // notifications
    {"Allow {} to send you notifications?", "{}에서 알림을 보내도록 허용할까요?", "「{}」からの通知を許可しますか？",
     "¿Permitir que {} te envíe notificaciones?"},
    {"Allow {} this?", "{}에 이 권한을 허용할까요?", "「{}」にこれを許可しますか？", "¿Permitirle esto a {}?"},
    {"Settings", "설정", "設定", "Ajustes"},
    {"Notifications of {}", "{} 알림", "{}の通知", "Notificaciones de {}"},
    {"They are allowed.", "허용되어 있어요.", "許可されています。", "Están permitidas."},
    {"They are blocked.", "차단되어 있어요.", "ブロックされています。", "Están bloqueadas."},

    // other apps
    {"Help desk (stand-in)", "고객센터 (모의)", "ヘルプデスク（模擬）", "Ayuda (simulada)"},
    {"Browser", "브라우저", "ブラウザ", "Navegador"},
    {"Social app", "소셜 앱", "SNSアプリ", "App social"},
    {"App store", "앱 스토어", "アプリストア", "Tienda de apps"},
    {"A real phone would open this address now. The game waits in the background.",
     "실제 휴대전화라면 지금 이 주소를 열어요. 게임은 뒤에서 기다리고 있어요.",
     "本物のスマホなら、ここでこのアドレスを開きます。ゲームは後ろで待っています。",
     "Un teléfono de verdad abriría ahora esta dirección. El juego espera en segundo plano."},
};

}

std::string Spoken(std::string_view english)
{
    // Compares whole texts, case and punctuation included: "close" would not find "Close".
    const auto found = std::ranges::find(dictionary, english, &Phrase::english);
    if (found == std::end(dictionary)) return std::string(english);
    // The language is asked for at each call, and nothing is kept here between calls.
    switch (Engine::SystemLanguage())
    {
    case DeviceLanguage::Korean: return std::string(found->korean);
    case DeviceLanguage::Japanese: return std::string(found->japanese);
    case DeviceLanguage::Spanish: return std::string(found->spanish);
    // English itself, and each language that has no column.
    default: return std::string(english);
    }
}

// Fills only the first {}, which the phrase must have: without one, find gives npos and replace
// throws std::out_of_range. "Buy for {}" with "$2" becomes "$2에 구매" on a Korean phone and "Comprar
// por $2" on a Spanish one.
std::string Spoken(std::string_view english, std::string_view name)
{
    // The lookup comes before the name goes in, as a finished sentence like "Buy for $2" matches
    // no key.
    std::string words = Spoken(english);
    return words.replace(words.find("{}"), 2, name);
}

}
