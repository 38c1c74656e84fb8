// What the task table's numbers mean.
#pragma once

enum class TaskCategory01 { PVE, PVP };
enum class TaskCategory02 { Stage, Match };

/// What a task asks for.
enum class TaskCategory03 {
    Finish,
    Ranking,
    FinishTime,
    DriftTimes,
    NitrogenInjectionTimes,
    SecondaryNitrogenInjectionTimes,
    LeapTimes,
    DriftDistance,
    CurrentNitroLV1Time,
    CurrentNitroLV2Time,
    LeapOnceDistance,
    DriftTotalDistance,
    NitrogenInjectionTotalTime,
    SecondaryNitrogenInjectionTotalTime,
    LeapTotalDistance,
    HitOtherCarRollOverCount,
    CarDeadCount,
    HitCount,
    CountDown,
    TurboEjectiongCount,
    TriggerBoostCount,
};

/// The three tasks of a stage.
enum class TaskObj { TaskOne, TaskTwo, TaskThree };
