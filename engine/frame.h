// One frame, its steps always in the same order, and the system's events between frames.
#pragma once

void RunFrame(double seconds, bool draw = true);          // `seconds` is the real time since the last frame

// What the main loop calls for each picture. On a slow phone, the game makes two shorter frames and draws the last. In a long one, the
// player would move through a road that stands still, and a touch would take effect late.
void RunPicture(double seconds, bool draw = true);

void QuitGame();                                          // the main loop ends after this frame
bool Quitting();

// Phones may end the process once the game is in the background, so PutGameAside and EndGame write all saved data to the disk.
void FocusGame(bool focused);                             // false: another window has the focus
void PutGameAside(bool aside);                            // true: it goes to the background; false: it is back
bool GameIsAside();
void EndGame();
