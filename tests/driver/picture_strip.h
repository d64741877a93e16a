#pragma once

#include "tests/driver/player.h"

// Small pictures of something that moves, in rows of three, as one file: build/pictures/name.png when it goes out of scope.
//     PictureStrip strip(player, "jump");
//     strip.Film(9, 0.2f);      or      pupil.afterFrame = strip.Every(0.5f);
class PictureStrip {
public:
    PictureStrip(Player& player, std::string name, int width = 640) : m_Player(player), m_Name(std::move(name)), m_Width(width) {}
    ~PictureStrip();

    void Add();  // what is on the screen now; no frame runs
    void Film(int count, float secondsBetween);
    std::function<void()> Every(float seconds, int atMost = 24);  // to be called after each frame

private:
    Player& m_Player;
    std::string m_Name;
    int m_Width;
    std::vector<Picture> m_Pictures;
};
