/*
 * Joins an alphabet from the component's fields and draws each character by its own call to
 * Crypto::RandomBelow, so characters may repeat.
 */
#include "game/core/util/random_code_manager.h"

#include "engine/data/crypto.h"

COMPONENT(RandomCodeManager, Component, codeNumbers, codeUppercase, codeLowercase)

std::string RandomCodeManager::GetRandomCharacters(int totalLength) const {
    return Draw(codeNumbers + codeUppercase + codeLowercase, totalLength);
}

std::string RandomCodeManager::GetRandomCharactersUppercase(int totalLength) const {
    return Draw(codeNumbers + codeUppercase, totalLength);
}

// An empty alphabet or a length below 1 gives an empty text.
std::string RandomCodeManager::Draw(std::string_view alphabet, int length) {
    std::string code;
    while (std::ssize(code) < length && !alphabet.empty()) code += alphabet[Crypto::RandomBelow(alphabet.size())];
    return code;
}
