// One frame of everything, always in the same order, and what the system does to the game between frames.
#pragma once

void RunFrame(double seconds, bool draw = true);          // the real time since the last one; draw: somebody looks at it
void QuitGame();                                          // the main loop ends after this frame
bool Quitting();

// No frame may follow being put aside or the end, so both leave everything that was saved on the disk.
void FocusGame(bool focused);                             // something else lies over it, or no longer
void PutGameAside(bool aside);                            // it can't be seen any more, or again
bool GameIsAside();
void EndGame();
