#pragma once

#include <compare>
#include <optional>
#include <string>

namespace Q7NModule::Utility
{

/// The first three numbers joined by dots in a text: "app-1.2.3-beta" is 1.2.3.
class SemanticVersion
{
public:
    /// Throws std::invalid_argument when the text has no version, std::out_of_range when a number is too large.
    explicit SemanticVersion(std::string text);

    const std::string& VersionString() const { return versionString; }
    const std::string& ToString() const { return versionString; }
    int CompareTo(const SemanticVersion& other) const;
    int GetHashCode() const { return int((unsigned(major) * 397 ^ unsigned(minor)) * 397 ^ unsigned(patch)); }

    bool operator==(const SemanticVersion& other) const { return CompareTo(other) == 0; }
    std::weak_ordering operator<=>(const SemanticVersion& other) const { return CompareTo(other) <=> 0; }

private:
    std::string versionString;
    int major = 0, minor = 0, patch = 0;
};

/// A version of the application: the text, the store's build number, or both.
class Q7NVersion
{
public:
    Q7NVersion(std::string text, std::optional<int> versionCode = {}) : semanticVersion(std::move(text)), versionCode(versionCode) {}
    explicit Q7NVersion(int versionCode) : versionCode(versionCode) {}

    bool HasSemanticVersion() const { return semanticVersion.has_value(); }
    bool HasVersionCode() const { return versionCode.has_value(); }
    std::string ToString() const;
    int GetHashCode() const
    {
        return int(unsigned(semanticVersion ? semanticVersion->GetHashCode() : 0) * 397 ^ unsigned(versionCode.value_or(0)));
    }

    /// Both parts are the same, or absent in both.
    bool Equals(const Q7NVersion& other) const;

    /// Build numbers decide when both have one, else the texts. A text alone and a number alone cannot be compared: that is logged, and
    /// each counts as lower than the other.
    int CompareTo(const Q7NVersion& other) const;
    bool operator==(const Q7NVersion& other) const { return CompareTo(other) == 0; }
    std::weak_ordering operator<=>(const Q7NVersion& other) const { return CompareTo(other) <=> 0; }

private:
    std::optional<SemanticVersion> semanticVersion;
    std::optional<int> versionCode;
};

}
