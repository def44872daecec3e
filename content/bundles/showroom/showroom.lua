-- The parts of karts and drivers as turntables and photographers show them.
for name, shapes in pairs(kartShapes) do Model(name)(shapes) end
