#pragma once

/// What an AI driver has in mind: its route, its pace, its mistakes.
struct CarAIStrategy {};
