#pragma once

#include <vector>

class PuzzleComposeData;

// What a compose puzzle consists of, as ids of melodies. Each making draws anew.
struct ComposePlan {
    static constexpr int EmptyBar = -1;

    struct Step {
        int melodyId = EmptyBar;
        float tail = 0;         // beats of silence after it
        int solutionNote = -1;  // equal phrases share it: the place of its melody among the different ones
        bool isFixed = false;

        bool IsPhrase() const { return melodyId != EmptyBar; }
        bool IsOpen() const { return IsPhrase() && !isFixed; }
    };

    std::vector<Step> row;
    std::vector<int> decoys;

    ComposePlan() = default;
    explicit ComposePlan(const PuzzleComposeData& record);

    int PhraseCount() const;

private:
    void ReadRow(const PuzzleComposeData& record);
    void FixSomePhrases();
    void ChooseDecoys(std::vector<int> offered);
    void DoubleADecoyBesideTwins();
};
