/*
 * Looks for listed words in a text, with both sides in small letters. The list is read once, early
 * at the start, and kept in a static; after that the checks only search it.
 */
#include "game/lobby/profile/BadWordFilter.h"

#include "engine/core/Words.h"
#include "engine/resources/Resources.h"
#include "foundation/utility/TimeTracker.h"
#include "game/app/Director.h"
#include "game/Prelude.h"

using namespace Custom;

// Bytes from 0x80 on count as letters, so a word that touches an accented or Korean letter does
// not stand alone.
static bool IsLetter(char c) { return std::isalnum((unsigned char)c) || (unsigned char)c >= 0x80; }

static std::vector<std::string> LoadBadWords()
{
    std::vector<std::string> words;
    const auto list = Resources::Load<TextAsset>("BadWords");
    std::istringstream stream(InSmallLetters(list->text));
    for (std::string word; stream >> word;) words.push_back(word);
    return words;
}

/// A list that cannot be read forbids nothing: players still get their names, and it is not tried again.
static const std::vector<std::string>& BadWords()
{
    static const std::vector<std::string> words = Guard([] { return LoadBadWords(); });
    return words;
}

static const ListEntry readsTheBadWords(Director::BeforePlatform, Director::Early::BadWords, []
{
    const auto tracker = Q7NModule::Utility::ANRLoggingTimeTracker::Get("BadWordFilter.CheckInit");
    BadWords();
    return Task<>::Done();
});

bool BadWordFilter::IsContainBadWord(std::string_view text)
{
    const std::string said = InSmallLetters(text);
    for (const std::string& word : BadWords())
        for (size_t at = said.find(word); at != said.npos; at = said.find(word, at + 1))
        {
            // The first byte decides. With "bad" on the list, "so bad!" is caught, but "badge" and
            // "bad1" are not, and the search goes on to a later hit. A word that begins otherwise
            // is caught anywhere.
            const bool isSpacedLanguage = std::isalpha((unsigned char)word.front());
            const size_t end = at + word.size();
            if (!isSpacedLanguage || ((at == 0 || !IsLetter(said[at - 1])) && (end == said.size() || !IsLetter(said[end])))) return true;
        }
    return false;
}

bool BadWordFilter::IsAllowedAsName(std::string_view text)
{
    // Lone letters such as ㄱ are refused; whole syllables such as 가 lie outside the range and
    // pass.
    for (size_t at = 0; at < text.size();)
        if (const char32_t letter = NextCharacter(text, at); letter >= U'ㄱ' && letter <= U'ㅣ') return false;
    return !IsContainBadWord(text);
}
