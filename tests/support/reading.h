#pragma once

#include <string>
#include <vector>

class Node;

// What a player reads in the view or window on top, line by line. Besides texts that is every picture that
// tells him something:
//
//     [领取]  (领取)   what he can tap, and what rests
//     {铜钱 x5}       a thing, a partner or a face, with what stands on it
//     <stamp>         another picture, by its widget's name or its own
//     ●  ★★★  40%     a red point, stars, how full a bar is
std::vector<std::string> readScreen();
// That view, or the scene where there is none.
const Node& topView();
