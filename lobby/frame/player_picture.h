#pragma once
// The two layers of a player's picture, from its stored form "frame/emblem". What the tables lack shows as a beginner's.

#include "core/game.h"
#include "engine/ui/graphic.h"

Sprite PlayerFramePicture(const std::string &stored);
Sprite PlayerEmblemPicture(const std::string &stored);
