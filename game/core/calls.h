// The calls that hundreds of places make. Each does nothing when the manager behind it is absent.
#pragma once
#include "engine/base/format.h"
#include "game/core/ScreenArgs.h"
#include <string>

class MusicTrackSO;
class SoundEventSO;

void PlaySfx(const SoundEventSO* sound);
void PlaySfx(const std::string& soundId);
void PlayMusic(const MusicTrackSO* track);
void PlayMusic(const std::string& trackId);
void StartMusicBeat();                                    // goes on from the track's introClip to its clip

std::string Localize(const std::string& key);             // the key itself when there is no text for it
std::string Localize(const std::string& key, const std::string& fallback);   // returns the fallback without a manager, or for an empty text
std::string LocalizeOr(const std::string& key, const std::string& fallback);   // returns the fallback for an unknown key, too
NumberMarks PlayersNumbers();                             // how numbers are written in the player's language
template <class... Args> std::string FillIn(const std::string& text, const Args&... args) { return FillIn(PlayersNumbers(), text, args...); }
template <class... Args> std::string LocalizeFormat(const std::string& key, const Args&... args) { return FillIn(Localize(key), args...); }

void ShowScreen(const std::string& screenId, const ScreenArgs& args = {});
void HideScreen(const std::string& screenId);

void Vibrate();                                           // does nothing if the player has switched it off
void SaveProfile();                                       // saves it soon, together with later changes
