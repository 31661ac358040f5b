// Each line joins one subject of the facade.
