#pragma once

#include "engine/objects/component.h"

// Ids and codes that nobody can guess. Whoever needs a unique one draws again while it is taken.
class RandomCodeManager : public SingletonComponent<RandomCodeManager> {
public:
    std::string codeNumbers = "0123456789";
    std::string codeUppercase = "ABCDEFGHIJKLMNOPQRSTUVWXYZ";
    std::string codeLowercase = "abcdefghijklmnopqrstuvwxyz";

    std::string GetRandomDeviceId() const { return GetRandomCharacters(20); }
    std::string GetRandomUserSongId() const { return GetRandomCharacters(20); }
    std::string GetRandomGroupId() const { return GetRandomCharactersUppercase(6); }
    std::string GetRandomGroupTaskId() const { return GetRandomCharacters(10); }
    std::string GetRandomStudentResultId() const { return GetRandomCharacters(6); }

    char GetRandomCharacter() const { return GetRandomCharacters(1)[0]; }
    std::string GetRandomCharacters(int totalLength) const;
    std::string GetRandomCharactersUppercase(int totalLength) const;  // and digits

    static std::string Draw(std::string_view alphabet, int length);
};
