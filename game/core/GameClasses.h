#pragma once

/// Makes every class of the game known by name to templates and scripts. Each folder adds its own list.
void RegisterGameClasses();

void RegisterDrivingClasses();
