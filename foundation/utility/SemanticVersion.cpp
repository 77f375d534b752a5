/*
 * Finds the first three dot-separated numbers in a text and orders versions by them; a Q7NVersion
 * is ordered by its code first. Both of its parts are optional, which decides what can be printed
 * or compared.
 */
#include "foundation/utility/SemanticVersion.h"

#include "foundation/utility/ComparableExtension.h"

namespace Q7NModule::Utility
{

static bool IsDigit(char c) { return c >= '0' && c <= '9'; }

SemanticVersion::SemanticVersion(std::string text) : versionString(std::move(text))
{
    std::string_view rest = versionString;
    while (!rest.empty())
    {
        std::array<std::string_view, 3> numbers;
        size_t at = 0;
        for (std::string_view& number : numbers)
        {
            const size_t begin = at;
            while (at < rest.size() && IsDigit(rest[at])) ++at;
            number = rest.substr(begin, at - begin);
            // A break leaves the later numbers empty, so the last one is filled only when all
            // three were found.
            if (number.empty() || (&number != &numbers.back() && (at == rest.size() || rest[at++] != '.'))) break;
        }
        if (!numbers.back().empty())
        {
            int* parts[] = {&major, &minor, &patch};
            for (size_t i = 0; i < 3; ++i)
                if (!Engine::FromText(*parts[i], numbers[i])) throw std::out_of_range("Version number is too large! " + versionString);
            return;
        }
        // Drops a whole run of digits, or one other character, before the next try: v1.2.3 loses
        // its v and is then read as 1.2.3.
        rest.remove_prefix(std::max<size_t>(1, numbers.front().size()));
    }
    throw std::invalid_argument("Version string is not semVer format! " + versionString);
}

int SemanticVersion::CompareTo(const SemanticVersion& other) const
{
    // Numbers are compared, not text, so 1.10.0 comes after 1.9.9, and whatever surrounds them in
    // the string has no effect.
    return Compare(std::tie(major, minor, patch), std::tie(other.major, other.minor, other.patch));
}

std::string Q7NVersion::ToString() const
{
    if (semanticVersion && versionCode) return fmt::format("Version: {}, BundleVersionCode: {}", semanticVersion->ToString(), *versionCode);
    return semanticVersion ? semanticVersion->ToString() : std::to_string(*versionCode);
}

bool Q7NVersion::Equals(const Q7NVersion& other) const
{
    return semanticVersion == other.semanticVersion && versionCode == other.versionCode;
}

int Q7NVersion::CompareTo(const Q7NVersion& other) const
{
    if (versionCode && other.versionCode && versionCode != other.versionCode) return Compare(*versionCode, *other.versionCode);
    if (semanticVersion && other.semanticVersion) return semanticVersion->CompareTo(*other.semanticVersion);
    // Reached with equal codes when a semantic version is missing; Equals still tells the two
    // apart if only one lacks it.
    if (versionCode && other.versionCode) return 0;
    return Engine::Guard([]() -> int { throw std::logic_error("The SemVer and the Code are not comparable!"); });
}

}
