#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <type_traits>

enum class ELogLevel {
    Info,
    Warning,  // something outside went wrong and the game copes: a bad save, no device, no answer
    Fault,    // our own code or content is wrong: ends a test; a player's build goes on
};

// The pieces as one text: Join("level ", 3).
template <class... Pieces>
std::string Join(const Pieces&... pieces) {
    std::string text;
    [[maybe_unused]] const auto append = [&text]<class Piece>(const Piece& piece) {
        if constexpr (std::is_integral_v<Piece> && !std::is_same_v<Piece, char>) {
            text += std::to_string(piece);
        } else {
            static_assert(!std::is_floating_point_v<Piece>, "say how the number is written: engine/data/numbers.h");
            text += piece;
        }
    };
    (append(pieces), ...);
    return text;
}

// The one log. Any thread but the audio thread may write. Name keys, never what a player stored under them.
namespace Log {
using Sink = std::function<void(ELogLevel, std::string_view line)>;

void SetSink(Sink sink);  // none: the terminal
void Write(ELogLevel level, std::string_view line);

void Info(const auto&... pieces) { Write(ELogLevel::Info, Join(pieces...)); }
void Warning(const auto&... pieces) { Write(ELogLevel::Warning, Join(pieces...)); }
void Fault(const auto&... pieces) { Write(ELogLevel::Fault, Join(pieces...)); }
}  // namespace Log
