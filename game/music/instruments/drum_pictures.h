#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/data/asset.h"

class Sprite;

// By instrument: what each of its rows strikes.
using DrumPictures = std::map<std::string, std::vector<Asset<Sprite>>>;

Asset<Sprite> PictureOfDrum(const DrumPictures& pictures, const std::string& instrumentName, int row);  // or none
