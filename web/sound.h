#pragma once
void PlayVoices();                                        // has to be called after each frame
