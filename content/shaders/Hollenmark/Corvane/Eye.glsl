#include "Character/Eye"
