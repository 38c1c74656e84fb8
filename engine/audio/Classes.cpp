/*
 * Puts the three sound classes into the engine's class registry by name, and lists what scripts
 * may call on a sound instance. The other two describe themselves beside their own code.
 */
#include "engine/EngineClasses.h"
#include "engine/audio/Audio.h"
#include "engine/audio/SoundEmitter.h"
#include "engine/classes/Describe.h"

namespace engine {

// Scripts get only what is listed: attaching, placing, pausing and the timeline stay with C++
// callers.
void SoundInstance::Describe(ClassDescription<SoundInstance>& about) {
    about.ForScripts();
    about.Operation("IsValid", &SoundInstance::IsValid);
    about.Operation("Start", &SoundInstance::Start);
    about.Operation("StopAtOnce", &SoundInstance::StopAtOnce);
    about.Operation("FadeOut", &SoundInstance::FadeOut);
    about.Operation("Release", &SoundInstance::Release);
    about.Operation("IsPlaying", &SoundInstance::IsPlaying);
    about.Operation("SetVolume", &SoundInstance::SetVolume);
    about.Operation("SetPitch", &SoundInstance::SetPitch);
    about.Operation("SetParameter", &SoundInstance::SetParameter);
}

void RegisterAudioClasses() {
    RegisterClass<SoundInstance>("SoundInstance");
    RegisterClass<SoundEmitter>("SoundEmitter");
    RegisterClass<SoundListener>("SoundListener");
}

}  // namespace engine
