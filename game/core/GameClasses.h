#pragma once

/// Makes every class of the game known by name to templates and scripts. Each folder adds its own list.
void RegisterGameClasses();

void RegisterAppearanceClasses();
void RegisterCarClasses();
void RegisterCoreClasses();
void RegisterDrivingClasses();
void RegisterGarageClasses();
void RegisterHudClasses();
void RegisterLoginClasses();
void RegisterNetClasses();
void RegisterPlayerClasses();
void RegisterRaceClasses();
void RegisterRenderClasses();
void RegisterServiceClasses();
void RegisterShopClasses();
void RegisterTableClasses();
void RegisterTrackClasses();
void RegisterTutorialClasses();
void RegisterUiClasses();
