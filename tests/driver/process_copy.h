#pragma once

#include <functional>
#include <string>
#include <string_view>

// Runs something in a copy of this process, so that nothing has to be undone: the game here goes on from where it stands.
// Gives what it answers; a crash throws. Files and servers aren't copied: keep to a TestBackend in memory.
std::string InProcessCopy(const std::function<std::string()>& run);

// A copy of this process that plays on beside it, as a second device does, and answers one question at a time. It ends with
// this object. What it throws is thrown by Ask.
class LivingCopy {
public:
    using Answers = std::function<std::string(const std::string& question)>;

    explicit LivingCopy(const std::function<Answers()>& begin);  // which is called in the copy
    LivingCopy(const LivingCopy&) = delete;
    ~LivingCopy();

    std::string Ask(std::string_view question);

private:
    int m_Line = -1, m_Id = 0;
};
