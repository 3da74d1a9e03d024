// Carries the headers that are read once for all.
